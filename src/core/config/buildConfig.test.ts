import { PRODUCTION_API_ORIGIN } from '@/core/contract/origins';
import { readManifest } from '@/core/platform/manifest';
import {
  CONTRACT_RECEIPT,
  type ConfigError,
  readRawBuildConfig,
  validatePublicBuildConfig,
} from './buildConfig';
import { sanitizeRuntimeOverlay } from './runtimeOverlay';

jest.mock('@/core/platform/manifest', () => ({
  ...jest.requireActual('@/core/platform/manifest'),
  readManifest: jest.fn(),
}));

const valid = {
  environment: 'production',
  profile: 'production',
  apiOrigin: PRODUCTION_API_ORIGIN,
  contractsVersion: CONTRACT_RECEIPT.apiContractVersion,
  documentVersion: CONTRACT_RECEIPT.documentVersion,
  buildId: 'build-1',
  gitRevision: 'abc',
  updateRuntimeVersion: '1.0.0',
  appVersion: '1.0.0',
};
const local = { ...valid, environment: 'local', profile: 'development' };

function issuesOf(config: unknown): string[] {
  try {
    validatePublicBuildConfig(config);
    return [];
  } catch (error) {
    return (error as ConfigError).issues;
  }
}

test('a manifest without build settings lacks only the two that have no default', () => {
  jest.mocked(readManifest).mockReturnValue({ version: '1.2.3', runtimeVersion: { policy: 'appVersion' } });
  const raw = readRawBuildConfig();
  expect(raw).toMatchObject({ apiOrigin: PRODUCTION_API_ORIGIN, updateRuntimeVersion: '1.2.3' });
  expect(issuesOf(raw)).toEqual([
    'buildId must be a non-empty string',
    'gitRevision must be a non-empty string',
  ]);
});

test.each<[string, unknown, string[]]>([
  ['a release', valid, []],
  ['a local server by address', { ...local, apiOrigin: 'http://10.0.2.2:8787' }, []],
  [
    'the same address in a preview',
    { ...local, environment: 'preview', apiOrigin: 'http://10.0.2.2:8787' },
    [
      'apiOrigin must be https (http only for environment=local)',
      'apiOrigin must not be a raw IP outside local',
    ],
  ],
  [
    'an origin with the API path',
    { ...local, apiOrigin: 'https://host.example/api/v1' },
    [
      'apiOrigin must be scheme+host only (no path, no trailing slash)',
      'apiOrigin must not contain /api/v1 (path adapter adds it once)',
    ],
  ],
  [
    'fixtures against production',
    { ...valid, profile: 'fixture' },
    ['environment=production requires profile=production', 'fixture profile cannot target production'],
  ],
  ['a pre-release version', { ...valid, appVersion: '1.2.3-beta.1+build.7' }, []],
  [
    'a version with a leading zero',
    { ...valid, appVersion: '01.2.3' },
    ['appVersion "01.2.3" is not a semver ≤32 chars'],
  ],
  ['nothing', null, ['config is not an object']],
])('validates %s', (_name, config, issues) => {
  expect(issuesOf(config)).toEqual(issues);
});

test('the runtime overlay contains only known namespaces and texts of limited size', () => {
  const body = JSON.parse(`{"namespaces": {
    "copy.app": {
      "home": {"title": "标题", "__proto__": {"polluted": "yes"}},
      "a": {"b": {"c": {"d": {"kept": "level five", "e": {"dropped": "level six"}}}}},
      "long": "${'x'.repeat(2001)}"
    },
    "client.policy": {"limit": 5, "on": true, "list": [1]},
    "secrets": {"key": "value"}
  }}`);
  expect(sanitizeRuntimeOverlay(body, '"v1"')).toEqual({
    copy: { 'home.title': '标题', 'a.b.c.d.kept': 'level five' },
    policy: { limit: 5, on: true },
    etag: '"v1"',
  });
  expect(sanitizeRuntimeOverlay(['unexpected'])).toEqual({ copy: {}, policy: {}, etag: null });
});
