export { DiagnosticsScreen as default } from '@/features/account/DiagnosticsScreen';
