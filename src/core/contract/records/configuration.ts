/*
 * Describes how the app reads the server's answers about its version, runtime settings and
 * capabilities. Every capability flag is optional, so callers have to handle an absent flag as
 * well as false. The runtime configuration keeps the type `unknown` and cannot be used until it
 * has been checked.
 */
import { flag, optional, type Parsed, type Parser, record, text, typed } from '../parsers';
import type { ProductVersion } from '../productVersion';
import type { DomainOperations } from './operationRecords';

/**
 * The annotation ties this record to `ProductVersion`, so a required field that is missing here or
 * has another type fails to compile.
 */
const productVersion: Parser<ProductVersion> = record({
  versionDate: text,
  gitCommit: text,
  shortCommit: text,
  releaseId: text,
  label: text,
});

/** The sign-in methods that the server offers. */
const authCapabilities = record({ webQrLogin: optional(flag), nativeGoogleSignIn: optional(flag) });
export type AuthCapabilities = Parsed<typeof authCapabilities>;

/** What the server allows the signed-in user to do. */
const ownerCapabilities = record({
  comments: optional(record({ mutationV2: optional(flag), publicationWrite: optional(flag) })),
});
export type OwnerCapabilities = Parsed<typeof ownerCapabilities>;

export const configurationOperations = {
  getHealth: {},
  getProductVersion: { response: productVersion },
  /** Checked by `sanitizeRuntimeOverlay`. */
  getPublicRuntimeConfig: { response: typed<unknown>() },
  getAuthCapabilities: { response: authCapabilities },
  getOwnerCapabilities: { response: ownerCapabilities },
} satisfies DomainOperations;
