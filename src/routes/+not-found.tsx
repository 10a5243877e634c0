export { NotFoundScreen as default } from '@/shell/links/NotFoundScreen';
