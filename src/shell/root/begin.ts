import { beginStart } from './start';

beginStart();
