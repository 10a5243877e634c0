import type { NotificationPermissionsStatus } from 'expo-notifications';
import { Linking } from 'react-native';
import type { PushNotificationType } from '@/core/contract/push';
import { askPermission, forgetRefusals, readPermission } from '../askPermission';
import type { NativePushPort, PlatformAdapters, PushPermission } from '../types';
import { ANDROID_PACKAGE } from './links';
import { payloadOf } from './pushPayload';

const notifications = () => require('expo-notifications') as typeof import('expo-notifications');

/** The one part of the package that a start has to ask, which the rest would hold up. */
const taps = () =>
  require('expo-notifications/build/NotificationsEmitter') as typeof import('expo-notifications/build/NotificationsEmitter');

/** One for each kind that the user can turn off, so that the phone's own settings tell them apart too. */
const CHANNELS: Record<PushNotificationType, string> = {
  dm_message: '私信',
  platform_message: '平台消息',
  daily_content_digest: '每日新增内容',
};

function permissionOf({ granted, canAskAgain, ios }: NotificationPermissionsStatus): PushPermission {
  if (ios?.status === notifications().IosAuthorizationStatus.PROVISIONAL) return 'provisional';
  if (granted) return 'granted';
  // From Android 13 on, the status is "denied" before anybody was asked.
  return canAskAgain ? 'undetermined' : 'denied';
}

const deviceToken = async (): Promise<string | null> =>
  (await notifications().getDevicePushTokenAsync()).data || null;

const port: NativePushPort = {
  getPermission: async () =>
    permissionOf(await readPermission('notifications', () => notifications().getPermissionsAsync())),
  requestPermission: async () =>
    permissionOf(await askPermission('notifications', () => notifications().requestPermissionsAsync())),
  async openSettings() {
    forgetRefusals();
    try {
      await Linking.sendIntent('android.settings.APP_NOTIFICATION_SETTINGS', [
        { key: 'android.provider.extra.APP_PACKAGE', value: ANDROID_PACKAGE },
      ]);
    } catch {
      await Linking.openSettings();
    }
  },
  getDeviceToken: deviceToken,
  abandonDeviceToken: async () => notifications().unregisterForNotificationsAsync(),
  async rotateDeviceToken() {
    await notifications().unregisterForNotificationsAsync();
    return deviceToken();
  },
  async ensureNotificationChannels() {
    const { AndroidImportance, setNotificationChannelAsync } = notifications();
    await Promise.all(
      Object.entries(CHANNELS).map(([id, name]) =>
        setNotificationChannelAsync(id, { name, importance: AndroidImportance.DEFAULT }),
      ),
    );
  },
  addTokenListener: (callback) => notifications().addPushTokenListener(({ data }) => callback(data)),
  addNotificationListener: (callback) =>
    notifications().addNotificationReceivedListener((notification) => callback(payloadOf(notification))),
  addResponseListener: (callback) =>
    notifications().addNotificationResponseReceivedListener(({ notification }) =>
      callback(payloadOf(notification)),
    ),
  getLastResponsePayload() {
    try {
      const response = taps().getLastNotificationResponse();
      return response && payloadOf(response.notification);
    } catch {
      return null;
    }
  },
  clearLastResponse: () => taps().clearLastNotificationResponse(),
  // What shows the apps of such a phone counts their notifications itself.
  setBadgeCount: async () => false,
  async configureForegroundPresentation(isInSight) {
    notifications().setNotificationHandler({
      async handleNotification(notification) {
        const isNews = !isInSight(payloadOf(notification));
        return {
          shouldShowBanner: isNews,
          shouldShowList: isNews,
          shouldPlaySound: false,
          shouldSetBadge: false,
        };
      },
    });
  },
  async dismiss(isOver) {
    const { dismissNotificationAsync, getPresentedNotificationsAsync } = notifications();
    const over = (await getPresentedNotificationsAsync()).filter((listed) => isOver(payloadOf(listed)));
    await Promise.all(over.map(({ request }) => dismissNotificationAsync(request.identifier)));
  },
  dismissAll: async () => notifications().dismissAllNotificationsAsync(),
};

export const androidPushAdapter: PlatformAdapters['push'] = { supported: true, createPort: () => port };
