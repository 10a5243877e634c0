// Where the app starts.
import './shell/links/pageAddress';
import 'expo-router/entry';
