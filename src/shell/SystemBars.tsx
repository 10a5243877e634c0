import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'expo-status-bar';

/** The colour of what the phone draws over the app: the clock at the top and, on many phones, buttons at the bottom. */
export const SystemBars = ({ style }: { style: 'light' | 'dark' }) => (
  <>
    <StatusBar style={style} />
    <NavigationBar style={style} />
  </>
);
