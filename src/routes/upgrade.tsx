// While an upgrade is required, its page is shown at every address. Otherwise this address leads to the first tab.
export { BootstrapRedirect as default } from '@/shell/root/BootstrapRedirect';
