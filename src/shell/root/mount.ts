// The same as the package's own entry point, but with our component around its screens.
import '@expo/metro-runtime';
import { renderRootComponent } from 'expo-router/build/renderRootComponent';
import { Root } from './Root';
import { holdSplash } from './splash';

holdSplash();
renderRootComponent(Root);
