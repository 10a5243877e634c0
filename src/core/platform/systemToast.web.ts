// The browser has no toasts of its own: a line over the page stands in for the system's, outside of what the app draws.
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
