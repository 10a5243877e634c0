/*
 * Answers health, version and configuration queries, mostly with fixed values; just the owner's
 * comment permission depends on state.
 */
import { resolveProductVersion } from '@/core/contract/productVersion';
import { defineArea } from '../area';
import { canComment } from './engagement/commentArea';

export const configurationArea = defineArea({
  handlers: {
    getHealth: () => new Response('ok'),
    getProductVersion: () => resolveProductVersion({}),
    getPublicRuntimeConfig: () => ({
      namespaces: {
        'copy.app': { about: { tagline: '慢慢看，静静听。' } },
        'client.policy': { maintenance: false },
      },
    }),
    getAuthCapabilities: () => ({ webQrLogin: true, nativeGoogleSignIn: true }),
    // Worked out on each call, so publicationWrite turns false while the account has an active
    // deletion request.
    getOwnerCapabilities: ({ account, state }) => ({
      comments: { mutationV2: true, publicationWrite: canComment(account, state) },
    }),
  },
});
