import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'expo-status-bar';

/** Sets the colour of the system's status and navigation bars. */
export const SystemBars = ({ style }: { style: 'light' | 'dark' }) => (
  <>
    <StatusBar style={style} />
    <NavigationBar style={style} />
  </>
);
