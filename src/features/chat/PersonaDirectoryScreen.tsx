import { useFlag } from '@/core/services';
import { AiScreen } from '@/shell/AiScreen';
import { pushScreen } from '@/shell/openScreen';
import { Page } from '@/shell/Page';
import { Icon, Pressable44 } from '@/ui/primitives';
import { PlusIcon } from '@/ui/primitives/icons';
import { PersonaDirectory } from './personas/PersonaDirectory';
import { NEW_PERSONA } from './personas/personaDrafts';

export function PersonaDirectoryScreen() {
  const canWrite = useFlag('persona_text_authoring');
  return (
    <AiScreen title="助理" reason="登录后选择助理">
      <Page title="助理" action={canWrite ? <NewPersona /> : null}>
        <PersonaDirectory canWrite={canWrite} />
      </Page>
    </AiScreen>
  );
}

const NewPersona = () => (
  <Pressable44
    accessibilityLabel="新建助理"
    visualSize={32}
    onPress={() => pushScreen('PERSONA_EDITOR', { slug: NEW_PERSONA })}
  >
    <Icon icon={PlusIcon} />
  </Pressable44>
);
