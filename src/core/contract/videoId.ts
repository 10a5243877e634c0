export const YOUTUBE_VIDEO_ID = /^[A-Za-z0-9_-]{11}$/;
export const BILIBILI_VIDEO_ID = /^BV[A-Za-z0-9]{10}$/;
