// The app's entry point. Requests to the device and the server start while the navigator is still being loaded.
import './shell/links/pageAddress';
import './shell/root/page';
import './shell/root/startEarly';
import './ui/emptyImages';
import './shell/root/mount';

/** The licence notices of all packages in the app, which have to be shipped with it. `metro.config.js` creates them. */
export const notices = () => require('notices.txt');
