export { FailClosedScreen } from './FailClosedScreen';
export { InfoBlock } from './InfoBlock';
export { FixtureBanner, TypeBadge } from './labels';
export { MeScreen } from './MeScreen';
export { MeScreenBody } from './MeScreenBody';
export { MeScreenHeader } from './MeScreenHeader';
export { AUTH_ROUTES, ME_ROUTES } from './routes';
