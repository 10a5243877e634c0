// The package's own way in, but with a root of ours around its screens.
import '@expo/metro-runtime';
import { renderRootComponent } from 'expo-router/build/renderRootComponent';
import { Root } from './Root';
import { holdSplash } from './splash';

holdSplash();
renderRootComponent(Root);
