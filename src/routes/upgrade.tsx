// Whoever has to upgrade sees nothing but that page, at any address. For everybody else this one leads on.
export { BootstrapRedirect as default } from '@/shell/root/BootstrapRedirect';
