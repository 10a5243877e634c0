import type { VideoEngine } from './videoEngine';

/** What a player is created for. When any of it changes, the player is replaced. */
export interface PlayerKey {
  uri: string;
  identity: string;
  /** Increases when the same address gets another player. */
  generation: number;
}

export interface StagePlayer extends PlayerKey {
  engine: VideoEngine;
  state: 'loading' | 'ready' | 'broken';
  listeners: { remove(): void }[];
}

export type StagePhase =
  /** The stage needs no player: it is out of sight, or there is nothing that it could play. */
  | 'empty'
  /** The stage needs a new player. */
  | 'starting'
  /** The current player is the right one. */
  | 'settled'
  /** Only the address has changed: the current player plays on until the standby player has loaded. */
  | 'replacing';

const hasSameContent = (player: StagePlayer, key: PlayerKey): boolean =>
  player.identity === key.identity && player.generation === key.generation;

export const isPlayerFor = (player: StagePlayer, key: PlayerKey): boolean =>
  player.uri === key.uri && hasSameContent(player, key);

export function phaseOf(
  current: StagePlayer | null,
  wanted: PlayerKey | null,
  isAllowedToPlay: boolean,
): StagePhase {
  if (!wanted) return 'empty';
  if (!current) return 'starting';
  if (isPlayerFor(current, wanted)) return 'settled';
  const playsOn = isAllowedToPlay && current.state === 'ready' && hasSameContent(current, wanted);
  return playsOn ? 'replacing' : 'starting';
}
