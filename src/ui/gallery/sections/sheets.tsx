import { useState } from 'react';
import { View } from 'react-native';
import { Field, Form, Submit, TextArea } from '@/ui/form';
import { CopyIcon, TrashIcon } from '@/ui/primitives/icons';
import { BottomSheet } from '@/ui/sheets/BottomSheet';
import { ConfirmDialog } from '@/ui/sheets/ConfirmDialog';
import { SheetRow } from '@/ui/sheets/SheetRow';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const SIZES = ['小', '标准', '大', '特大'];

function Content() {
  const { spacing } = useTheme();
  const [open, setOpen] = useState<'actions' | 'choice' | 'form' | 'dialog' | null>(null);
  const [size, setSize] = useState('标准');
  const [title, setTitle] = useState('');
  const [text, setText] = useState('');
  const close = () => setOpen(null);
  const form = (
    <Form>
      <Field label="标题" value={title} onChangeText={setTitle} />
      <TextArea label="内容" placeholder="描述你的问题" value={text} onChangeText={setText} />
      <Submit label="提交" onPress={close} />
    </Form>
  );
  return (
    <>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing[3] }}>
        <ActionButton variant="quiet" label="操作" onPress={() => setOpen('actions')} />
        <ActionButton variant="quiet" label={`字号：${size}`} onPress={() => setOpen('choice')} />
        <ActionButton variant="quiet" label="表单" onPress={() => setOpen('form')} />
        <ActionButton variant="quiet" label="确认" onPress={() => setOpen('dialog')} />
      </View>
      {form}
      <BottomSheet
        title="很长的标题也放得下：雨夜里的第十四次呼吸练习"
        visible={open === 'actions'}
        onClose={close}
      >
        <SheetRow icon={CopyIcon} label="复制" onPress={close} />
        <SheetRow icon={CopyIcon} label="暂时不能用" disabled onPress={close} />
        <SheetRow icon={TrashIcon} label="删除" danger onPress={close} />
      </BottomSheet>
      <BottomSheet title="字号" visible={open === 'choice'} onClose={close}>
        {SIZES.map((choice) => (
          <SheetRow
            key={choice}
            label={choice}
            selected={choice === size}
            onPress={() => {
              setSize(choice);
              close();
            }}
          />
        ))}
      </BottomSheet>
      <BottomSheet title="联系客服" visible={open === 'form'} onClose={close}>
        {form}
      </BottomSheet>
      <ConfirmDialog
        visible={open === 'dialog'}
        title="删除这条摘录？"
        body="按下之后要等一会儿。"
        confirmLabel="删除"
        onConfirm={() => new Promise((done) => setTimeout(done, 1500)).then(close)}
        onCancel={close}
      />
    </>
  );
}

export const sheets: GallerySection = { title: 'Sheets and forms', Content };
