import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { MessagingCameraPermissionError } from '@/core/media/messagingMedia';
import { services } from '@/core/services';
import { toastStore } from '@/ui/toastStore';
import { MediaMenu } from './MediaMenu';

test.each([
  ['once', false, '没有相机权限，无法拍照'],
  ['for ever', true, '请在系统设置中允许相机权限'],
])(
  'after the camera was refused %s, the settings open only if they can help',
  async (_, isForSettings, text) => {
    const { messagingMedia, platform } = services();
    const refusal = new MessagingCameraPermissionError(undefined, isForSettings);
    jest.spyOn(messagingMedia, 'pickCamera').mockRejectedValue(refusal);
    const openSettings = jest.spyOn(platform.permissions, 'openSettings').mockReset();
    render(<MediaMenu conversationRef="zhouyou" onClose={() => {}} onFiles={() => {}} />);
    fireEvent.press(screen.getByRole('button', { name: '拍照' }));
    await waitFor(() => expect(toastStore.getState().current?.message).toBe(text));
    expect(openSettings).toHaveBeenCalledTimes(isForSettings ? 1 : 0);
  },
);
