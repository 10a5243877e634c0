import { callServer, idempotencyHeader } from '@/core/callServer';
import { authApi, type UniqueIdAvailability } from '../authApi';
import type {
  CreditBalance,
  InitialDmAccess,
  ManagedDmSettings,
  ManagedDmSettingsUpdate,
  MeRecord,
  MessagingSettings,
  OwnMessagingProfile,
  OwnMessagingProfileUpdate,
  PreferencesUpdate,
} from './records';

/**
 * The user's account record, and who they are in direct messaging.
 * A `key` makes a call a repeat of an earlier one; without it every call is an action of its own.
 */
export const meApi = {
  getMe: () => callServer<MeRecord>('getMe'),
  updatePreferences: (body: PreferencesUpdate) => callServer<MeRecord>('updateMyPreferences', { body }),

  getOwnMessagingProfile: () => callServer<OwnMessagingProfile>('getOwnMessagingProfile'),
  updateOwnMessagingProfile: (body: OwnMessagingProfileUpdate, key?: string) =>
    callServer<{ profile: OwnMessagingProfile }>('updateOwnMessagingProfile', {
      params: { header: idempotencyHeader(key) },
      body,
    }),
  getUniqueIdAvailability: (uniqueId: string) =>
    callServer<UniqueIdAvailability>('getMessagingUniqueIdAvailability', { params: { query: { uniqueId } } }),

  getMessagingSettings: () => callServer<MessagingSettings>('getMessagingSettings'),
  updateMessagingSettings: (initialDmAccess: InitialDmAccess, key?: string) =>
    callServer<MessagingSettings>('updateMessagingSettings', {
      params: { header: idempotencyHeader(key) },
      body: { initialDmAccess },
    }),

  getManagedDmSettings: () => callServer<ManagedDmSettings>('getManagedDmSettings'),
  updateManagedDmSettings: (body: ManagedDmSettingsUpdate, key?: string) =>
    callServer<ManagedDmSettings>('updateManagedDmSettings', {
      params: { header: idempotencyHeader(key) },
      body,
    }),
  getManagedDmConversationState: (conversationRef: string) =>
    callServer<unknown>('getManagedDmConversationState', { params: { path: { conversationRef } } }),
  updateManagedDmConversationState: (conversationRef: string, paused: boolean, key?: string) =>
    callServer<unknown>('updateManagedDmConversationState', {
      params: { path: { conversationRef }, header: idempotencyHeader(key) },
      body: { paused },
    }),
  getLatestManagedDmDraft: (conversationRef: string) =>
    callServer<unknown>('getLatestManagedDmDraft', { params: { path: { conversationRef } } }),

  resendVerification: authApi.resendVerification,
  getHealth: () => callServer<unknown>('getHealth'),
  getCreditBalance: () => callServer<CreditBalance>('getCreditBalance'),
};
