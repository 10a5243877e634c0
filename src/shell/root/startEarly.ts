import { startEarly } from './start';

startEarly();
