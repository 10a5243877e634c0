import { StyleSheet, View } from 'react-native';
import type { ModelMenuItem } from '@/core/contract/records/assistant';
import { PageScroll } from '@/shell/PageScroll';
import { ListRow } from '@/ui/ListRow';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { CheckIcon } from '@/ui/primitives/icons';
import { ServerView } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { defaultModelOf, useModelMenu } from './models';

/** All models with their prices. */
export function ModelList({ onPick }: { onPick: (modelId: string) => void }) {
  const query = useModelMenu();
  return (
    <ServerView query={query} loading="加载模型菜单" failed={{ title: '模型菜单暂不可用' }}>
      {(menu) => (
        <PageScroll>
          {defaultModelOf(menu) ? (
            <Text role="caption" tone="secondary" style={{ paddingHorizontal: spacing.pageMargin }}>
              暂不能更换模型，目前的对话都由打勾的模型回答。
            </Text>
          ) : null}
          <View>
            {menu.clusters.flatMap(({ label, models }) =>
              models.map((model) => (
                <ModelRow
                  key={`${label} ${model.id}`}
                  cluster={label}
                  model={model}
                  isDefault={model.id === defaultModelOf(menu)}
                  onPress={() => onPick(model.id)}
                />
              )),
            )}
          </View>
        </PageScroll>
      )}
    </ServerView>
  );
}

interface ModelRowProps {
  cluster: string;
  model: ModelMenuItem;
  isDefault: boolean;
  onPress: () => void;
}

function ModelRow({ cluster, model, isDefault, onPress }: ModelRowProps) {
  const { name, inputCreditsPerM, outputCreditsPerM } = model;
  return (
    <Pressable44
      accessibilityLabel={`${name}，${cluster}`}
      accessibilityState={{ selected: isDefault }}
      aria-current={isDefault}
      onPress={onPress}
    >
      <ListRow style={styles.row}>
        <View style={styles.about}>
          <Text role="headline" numberOfLines={1}>
            {name}
          </Text>
          <Text role="caption" tone="secondary">
            {`${cluster} · 输入 ${inputCreditsPerM}/M · 输出 ${outputCreditsPerM}/M`}
          </Text>
        </View>
        {isDefault ? <Icon icon={CheckIcon} size={20} tone="playing" /> : null}
      </ListRow>
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: spacing[3] },
  about: { flex: 1, gap: spacing[1] },
});
