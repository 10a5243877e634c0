// Starts the app like the entry point of expo-router, but with our `Root` around its screens.
import '@expo/metro-runtime';
import { renderRootComponent } from 'expo-router/build/renderRootComponent';
import { Root } from './Root';
import { holdSplash } from './splash';

holdSplash();
renderRootComponent(Root);
