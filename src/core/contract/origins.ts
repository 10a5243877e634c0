// Every host that the app speaks to or builds links for. The values are those of a release; a deployment of its own
// changes them here and nowhere else. The local backend answers for the same names during development.

/** The product's web application: the API, native links, web-login codes. */
export const APP_WEB_ORIGIN = 'https://app.quillspire.example';
/** The product's main web site: public pages and profile links. */
export const ROOT_WEB_ORIGIN = 'https://quillspire.example';

export const PRODUCTION_API_ORIGIN = APP_WEB_ORIGIN;

/** Archived video files and their scripts. */
export const PUBLIC_FILES_HOST = 'files.quillspire.example';
/** The publisher's catalogue, book documents and book images. */
export const EBOOK_PUBLISHER_HOST = 'books.quillspire.example';
/** The one bucket that message and chat attachments are uploaded to. */
export const ATTACHMENT_BUCKET_ORIGIN = 'https://attachments.quillspire.example';
/** Streams of members videos, opened with a playback grant. */
export const PREMIUM_MEDIA_HOST = 'media.quillspire.example';

/** Addresses of the app itself, as in "quillspire://link/home". */
export const APP_SCHEME = 'quillspire';

/** The founder's blog, and the domain it stands under. */
export const FOUNDER_BLOG_HOST = 'blog.darvisk.example';
export const FOUNDER_DOMAIN = 'darvisk.example';

/** Where the videos can also be watched, and where the app is listed. */
export const YOUTUBE_SHORT_HOST = 'youtu.be';
export const YOUTUBE_WEB_HOST = 'www.youtube.com';
/** The posters of the videos. */
export const YOUTUBE_IMAGE_HOST = 'i.ytimg.com';
export const BILIBILI_WEB_HOST = 'www.bilibili.com';
export const GOOGLE_PLAY_HOST = 'play.google.com';
