/*
 * Describes a text that may be saved, with a proof that ties its SHA-256 hash to an expiry time.
 * The proof is an HMAC over both, so neither can be changed without invalidating it.
 */
import { createHash, createHmac, randomBytes } from 'node:crypto';
import type { SaveableCapture } from '@/core/contract/records/documents';

const PROOF_SECONDS = 15 * 60;
/**
 * Made anew at each start, so proofs from an earlier run no longer match.
 */
const secret = randomBytes(32);

const supported = (maxScalars: number) => ({ state: 'supported', maxScalars, reason: null });

/** Lets the reader of a text save excerpts of exactly this text, for a while. */
export function saveableCapture(text: string, contentLocale: string, now: number): SaveableCapture {
  // The same text gives the same revision, and any edit gives another.
  const captureRevision = createHash('sha256').update(text).digest('hex');
  const captureProofExpiresAt = new Date(now + PROOF_SECONDS * 1000).toISOString();
  return {
    state: 'saveable',
    descriptor: {
      schemaVersion: 'capture-descriptor-v1',
      captureRevision,
      captureProof: createHmac('sha256', secret)
        .update(`${captureRevision}\n${captureProofExpiresAt}`)
        .digest('base64url'),
      captureProofExpiresAt,
      projectionVersion: 'plain-text-v1',
      contentLocale,
      modes: { selection: supported(2000), wholeBlock: supported(2000), wholeSource: supported(20_000) },
    },
  };
}
