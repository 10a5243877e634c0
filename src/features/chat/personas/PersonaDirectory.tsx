import { View } from 'react-native';
import type { Persona } from '@/core/contract/records/personas';
import { normalizeForSearch } from '@/core/contract/typedText';
import { useUserQuery } from '@/core/serverQueries';
import { pushScreen } from '@/shell/openScreen';
import { SearchField } from '@/ui/form';
import { keyboardDismissMode } from '@/ui/form/keyboardDismissMode';
import { useFilterText, useSearch } from '@/ui/form/useSearch';
import { Text } from '@/ui/primitives';
import { ServerList } from '@/ui/state/ServerList';
import { spacing } from '@/ui/theme';
import { PersonaCard } from './PersonaCard';
import { groupPersonas } from './personaGroups';

const FRESH_MS = 300_000;
const NO_OWN = '还没有自己的助理';

type Row = { kind: 'heading' | 'hint'; text: string } | { kind: 'persona'; persona: Persona };

/** Returns all personas by group, or those that contain the search text. */
function rowsOf(personas: readonly Persona[], search: string, canWrite: boolean): Row[] {
  const wanted = normalizeForSearch(search);
  const matching = personas.filter(({ name, description }) =>
    normalizeForSearch(`${name}\n${description}`).includes(wanted),
  );
  if (matching.length === 0) return [];
  return groupPersonas(matching).flatMap<Row>(({ label, personas }) => {
    const heading = { kind: 'heading', text: label } as const;
    if (personas.length > 0)
      return [heading, ...personas.map((persona) => ({ kind: 'persona', persona }) as const)];
    return canWrite && !wanted ? [heading, { kind: 'hint', text: NO_OWN }] : [];
  });
}

export function PersonaDirectory({ canWrite }: { canWrite: boolean }) {
  const query = useUserQuery('listPersonas', { staleTime: FRESH_MS });
  const search = useSearch();
  const { personas = [], defaultPersonaSlug } = query.data ?? {};
  const find = (wanted: string) => rowsOf(personas, wanted, canWrite);
  const searchText = useFilterText(search.text, (wanted) => find(wanted).length > 0);
  const rows = find(searchText);
  return (
    <View style={{ flex: 1 }}>
      <View style={{ paddingVertical: spacing[3] }}>
        <SearchField placeholder="搜索助理" value={search.text} onChangeText={search.change} />
      </View>
      <ServerList
        filterText={searchText}
        query={query}
        items={rows}
        search={search.text}
        keyExtractor={(row) => (row.kind === 'persona' ? row.persona.slug : `${row.kind} ${row.text}`)}
        getItemType={({ kind }) => kind}
        extraData={defaultPersonaSlug}
        keyboardDismissMode={keyboardDismissMode}
        renderItem={({ item }) =>
          item.kind === 'persona' ? (
            <PersonaCard
              persona={item.persona}
              isDefault={item.persona.slug === defaultPersonaSlug}
              onPress={() => pushScreen('PERSONA_EDITOR', { slug: item.persona.slug })}
            />
          ) : (
            <Text
              role="caption"
              tone={item.kind === 'hint' ? 'tertiary' : 'secondary'}
              accessibilityRole={item.kind === 'heading' ? 'header' : undefined}
              style={{ paddingHorizontal: spacing.pageMargin, paddingTop: spacing[3] }}
            >
              {item.text}
            </Text>
          )
        }
        loading="加载助理"
        failed={{ title: '助理目录暂不可用' }}
        empty={{ title: '没有匹配的助理' }}
      />
    </View>
  );
}
