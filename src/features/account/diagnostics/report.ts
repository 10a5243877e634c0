import type { PublicBuildConfig, ReleaseContext } from '@/core/config/types';

const MASK = '••••';
const END = 4;

/** Shows enough of an install ID to recognise it, but not to use it. */
export function maskInstallId(installId: string): string {
  const id = installId.trim();
  return id.length < 3 * END ? MASK : id.slice(0, END) + MASK + id.slice(-END);
}

export interface DiagnosticsInput {
  release: ReleaseContext;
  apiOrigin: string;
  profile: PublicBuildConfig['profile'];
  installId: string;
  health: string;
  enabledFlags: readonly string[];
  totalFlags: number;
}

/** For the support team: describes this installation, without personal data. */
export function buildDiagnosticsReport({
  release,
  apiOrigin,
  profile,
  installId,
  health,
  enabledFlags,
  totalFlags,
}: DiagnosticsInput): string {
  const count = `${enabledFlags.length} / ${totalFlags}`;
  return [
    'Quillspire 诊断',
    `版本: ${release.appVersion} (${release.buildId})`,
    `修订: ${release.gitRevision}`,
    `运行时: ${release.updateRuntimeVersion}`,
    `环境: ${release.environment} · ${profile}`,
    `平台: ${[release.platform, release.osVersion].filter((part) => part !== null).join(' ')}`,
    `API: ${apiOrigin}`,
    `契约: ${release.contractsVersion} · ${release.documentVersion}`,
    `Install ID: ${installId}`,
    `服务状态: ${health}`,
    `开关: ${[count, ...enabledFlags].join(' · ')}`,
  ].join('\n');
}
