import { type BrandIconProps, OutlineMark } from './OutlineMark';

const YOUTUBE = 'M6 5h12a4 4 0 0 1 4 4v6a4 4 0 0 1-4 4H6a4 4 0 0 1-4-4V9a4 4 0 0 1 4-4Z M10 9v6l5-3Z';
const BILIBILI =
  'M6 7h12a4 4 0 0 1 4 4v6a4 4 0 0 1-4 4H6a4 4 0 0 1-4-4v-6a4 4 0 0 1 4-4Z M8.5 7 6 3.5 M15.5 7 18 3.5 M8.5 12.5v2.5 M15.5 12.5v2.5';

export const YoutubeIcon = (props: BrandIconProps) => <OutlineMark {...props} d={YOUTUBE} />;
export const BilibiliIcon = (props: BrandIconProps) => <OutlineMark {...props} d={BILIBILI} />;
