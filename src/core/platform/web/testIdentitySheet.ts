import { TEST_IDENTITIES, type TestIdentity, testIdentityToken } from './testIdentities';

const FAILURES = {
  'no-credential': '设备上没有账号',
  timeout: '等待超时',
  'credential-incomplete': '凭证不完整',
  cancelled: '取消',
} as const;

export type TestIdentityChoice = { proof: string } | { failure: keyof typeof FAILURES };

const STYLE = `
dialog.identities { margin: auto auto 0; width: min(100%, 430px); max-width: none; box-sizing: border-box; border: 0;
  padding: 20px 16px 28px; border-radius: 20px 20px 0 0; font: 16px/24px system-ui, sans-serif; }
dialog.identities::backdrop { background: #0007; }
dialog.identities h2 { margin: 0 0 4px; font-size: 18px; }
dialog.identities p { margin: 0 0 12px; font-size: 13px; line-height: 20px; opacity: .7; }
dialog.identities button { display: block; width: 100%; min-height: 48px; margin-top: 8px; border: 1px solid #8886;
  border-radius: 12px; background: none; color: inherit; font: inherit; }
dialog.identities button.failure { border-color: transparent; font-size: 14px; min-height: 44px; margin-top: 0; }
@media (prefers-color-scheme: dark) { dialog.identities { background: #1d1b26; color: #eee; } }
`;

function button(value: string, label: string, className = ''): HTMLButtonElement {
  const element = document.createElement('button');
  element.value = value;
  element.textContent = label;
  element.className = className;
  return element;
}

/** Asks which identity to use, or which failure to simulate. */
export function chooseTestIdentity(provider: 'Apple' | 'Google'): Promise<TestIdentityChoice> {
  const dialog = document.createElement('dialog');
  dialog.className = 'identities';
  dialog.ariaLabel = `${provider} 测试身份`;

  const style = document.createElement('style');
  style.textContent = STYLE;
  const title = document.createElement('h2');
  title.textContent = `以 ${provider} 账号继续`;
  const note = document.createElement('p');
  note.textContent = '仅供本地开发：这里代替真正的登录窗口。';
  const form = document.createElement('form');
  form.method = 'dialog';
  form.append(
    ...Object.entries(TEST_IDENTITIES).map(([id, label]) => button(id, label)),
    ...Object.entries(FAILURES).map(([kind, label]) => button(kind, label, 'failure')),
  );
  dialog.append(style, title, note, form);
  document.body.append(dialog);
  dialog.showModal();

  return new Promise((resolve) => {
    dialog.addEventListener('close', () => {
      dialog.remove();
      // Escape closes the dialog without a value.
      const value = dialog.returnValue || 'cancelled';
      resolve(
        value in TEST_IDENTITIES
          ? { proof: testIdentityToken(value as TestIdentity) }
          : { failure: value as keyof typeof FAILURES },
      );
    });
  });
}
