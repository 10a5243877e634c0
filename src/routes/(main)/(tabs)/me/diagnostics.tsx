export { DiagnosticsScreen as default } from '@/features/account/diagnostics/DiagnosticsScreen';
