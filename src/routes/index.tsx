export { BootstrapRedirect as default } from '@/shell/root/BootstrapRedirect';
