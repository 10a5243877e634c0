export { ForceUpgradeScreen as default } from '@/shell/root/ForceUpgradeScreen';
