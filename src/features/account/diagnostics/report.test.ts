import { buildDiagnosticsReport, type DiagnosticsInput, maskInstallId } from './report';

test.each([
  ['', '••••'],
  [' 12345678901 ', '••••'],
  [' 123456789012 ', '1234••••9012'],
])('the install ID %j is shown as %s', (id, shown) => {
  expect(maskInstallId(id)).toBe(shown);
});

test('the report contains the full install ID, and leaves out a missing system version and missing flags', () => {
  const input: DiagnosticsInput = {
    release: {
      environment: 'preview',
      appVersion: '1.2.3',
      buildId: 'b42',
      gitRevision: 'abcdef',
      contractsVersion: '1.25.0',
      documentVersion: 'v1.1',
      updateRuntimeVersion: '1.2',
      platform: 'android',
      osVersion: null,
    },
    apiOrigin: 'https://api.example',
    profile: 'preview',
    installId: 'inst-0123456789',
    health: '正常',
    enabledFlags: [],
    totalFlags: 41,
  };
  expect(buildDiagnosticsReport(input).split('\n')).toEqual([
    'Quillspire 诊断',
    '版本: 1.2.3 (b42)',
    '修订: abcdef',
    '运行时: 1.2',
    '环境: preview · preview',
    '平台: android',
    'API: https://api.example',
    '契约: 1.25.0 · v1.1',
    'Install ID: inst-0123456789',
    '服务状态: 正常',
    '开关: 0 / 41',
  ]);
  const release = { ...input.release, osVersion: '36' };
  const full = buildDiagnosticsReport({ ...input, release, enabledFlags: ['a', 'b'] });
  expect(full).toContain('平台: android 36\n');
  expect(full).toMatch(/开关: 2 \/ 41 · a · b$/);
});
