import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { MessagingAttachment, MessagingMessage } from '@/core/contract/records/messaging';
import * as services from '@/core/services';
import * as files from '../attachments/attachmentFiles';
import type { AttachmentFile } from '../attachments/createAttachmentFiles';
import { MessageMenu } from './MessageMenu';

jest.mock('@/shell/popover/Popover', () => ({ Popover: ({ children }: { children: unknown }) => children }));

const ignore = () => {};
const message = { id: 'a', direction: 'peer', content: { text: '' } } as MessagingMessage;
const attachment = { id: 'b', kind: 'file', downloadable: true } as MessagingAttachment;

test('a question about a message stays open when a file that was to be shared has been downloaded', async () => {
  jest.spyOn(services, 'useFlag').mockReturnValue(false);
  const file: Partial<AttachmentFile> = { dispose: jest.fn() };
  let finishDownload = ignore;
  jest.spyOn(files, 'acquireAttachment').mockReturnValue(
    new Promise((resolve) => {
      finishDownload = () => resolve(file as AttachmentFile);
    }),
  );
  const close = jest.fn();
  await render(
    <MessageMenu
      target={{ message, attachment, anchor: { x: 0, y: 0, width: 44, height: 44 } }}
      isRunning={false}
      runAction={async () => {}}
      onChanged={ignore}
      onTranscribe={ignore}
      onTranslate={ignore}
      onClose={close}
    />,
  );
  await fireEvent.press(screen.getByLabelText('打开或分享附件'));
  await fireEvent.press(screen.getByLabelText('仅对我隐藏'));
  await act(async () => finishDownload());
  expect(file.dispose).toHaveBeenCalled();
  expect(close).not.toHaveBeenCalled();
});
