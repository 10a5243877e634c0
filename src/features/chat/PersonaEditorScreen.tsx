import { useState } from 'react';
import { useUserQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { AiScreen } from '@/shell/AiScreen';
import { FailClosedScreen } from '@/shell/FailClosedScreen';
import { Page } from '@/shell/Page';
import { ServerView } from '@/ui/state';
import { PersonaDetail } from './personas/PersonaDetail';
import { PersonaForm } from './personas/PersonaForm';
import { NEW_PERSONA } from './personas/personaDrafts';
import { returnToDirectory } from './personas/returnToDirectory';

/** Shows a persona and, for the user's own personas, the form to edit it. */
export function PersonaEditorScreen({ slug }: { slug: string }) {
  const canWrite = useFlag('persona_text_authoring');
  return (
    <AiScreen title="助理" reason="登录后使用助理">
      {slug !== NEW_PERSONA ? (
        <ExistingPersona key={slug} slug={slug} canWrite={canWrite} />
      ) : canWrite ? (
        <PersonaForm />
      ) : (
        <FailClosedScreen />
      )}
    </AiScreen>
  );
}

function ExistingPersona({ slug, canWrite }: { slug: string; canWrite: boolean }) {
  const query = useUserQuery('listPersonas');
  const [isEditing, setIsEditing] = useState(false);
  const persona = query.data?.personas.find((each) => each.slug === slug);
  const canEdit = canWrite && persona?.isPreset === false;
  if (persona && canEdit && isEditing) return <PersonaForm persona={persona} />;
  return (
    <Page title={persona?.name ?? '助理'} onBack={returnToDirectory}>
      <ServerView
        query={query}
        isEmpty={() => !persona}
        loading="加载助理"
        failed={{ title: '助理详情暂不可用' }}
        empty={{ title: '助理不存在' }}
      >
        {({ defaultPersonaSlug }) =>
          persona ? (
            <PersonaDetail
              persona={persona}
              isDefault={persona.slug === defaultPersonaSlug}
              onEdit={canEdit ? () => setIsEditing(true) : undefined}
            />
          ) : null
        }
      </ServerView>
    </Page>
  );
}
