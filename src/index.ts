// Where the app starts. The device and the server answer while the navigator is still being loaded.
import './shell/links/pageAddress';
import './shell/root/page';
import './shell/root/begin';
import './shell/root/mount';
