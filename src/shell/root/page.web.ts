import './page.css';
import { keepScrollPlaces } from './keepScrollPlaces';

keepScrollPlaces();
