// Browsers have no system toasts. This line over the page replaces them. It is not part of the app's own elements.
const STYLE =
  'position:fixed;left:50%;bottom:96px;transform:translateX(-50%);max-width:80vw;padding:10px 18px;z-index:2147483647;' +
  'border-radius:20px;background:#333e;color:#fff;font:14px/20px system-ui,sans-serif;pointer-events:none';

export function showSystemToast(text: string, duration: 'short' | 'long'): void {
  const toast = document.createElement('div');
  toast.setAttribute('role', 'status');
  toast.style.cssText = STYLE;
  toast.textContent = text;
  document.body.append(toast);
  setTimeout(() => toast.remove(), duration === 'long' ? 3500 : 2000);
}
