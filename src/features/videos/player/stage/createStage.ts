import type { AppStateStatus } from 'react-native';
import { createStore } from 'zustand/vanilla';
import { lastingTimers } from '@/core/lastingTimers';
import { applyVideoAudioSession } from '@/core/media/videoAudioSession';
import type { NowPlayingMetadata } from '@/features/playback/nowPlaying';
import { PLAYBACK_PREPARE_STALL_MS } from '../members/playbackPrepareStall';
import { createPlayback } from './createPlayback';
import { createProbeGate } from './createProbeGate';
import { createReloadBudget } from './createReloadBudget';
import { createRetirement } from './createRetirement';
import { createStartTrace } from './createStartTrace';
import { farewells } from './farewells';
import { type StageSurroundings, stageConditions } from './stageConditions';
import { initialStageView, type StageView } from './stageView';
import type { VideoEngine } from './videoEngine';
import type { VideoStageProps } from './videoStageProps';

export const VIDEO_LOAD_STALL_MS = PLAYBACK_PREPARE_STALL_MS;

/** How long the player of a new address has to load before the old one gets to where that begins. */
const HANDOVER_LEAD_SEC = 3;

/** What is asked of a network that has only just returned often gets lost. Nobody taps behind a locked screen. */
const ASK_AGAIN_MS = [2_000, 10_000, 30_000];

/** What got lost while there was a network all the time. A film that is spoilt has an end with these, too. */
const TRY_LATER_MS = [15_000, 45_000, 120_000];

export interface StageHost {
  createEngine(uri: string, metadata: NowPlayingMetadata): VideoEngine;
  backgroundReady(): boolean;
  appState(): AppStateStatus;
  onAppState(listener: (state: AppStateStatus) => void): () => void;
  onReconnect(listener: () => void): () => void;
}

/** What a player is made for. When any of it changes, another player takes its place. */
interface EngineKey {
  uri: string;
  identity: string;
  generation: number;
}

interface LiveEngine extends EngineKey {
  engine: VideoEngine;
  state: 'loading' | 'ready' | 'broken';
  listeners: { remove(): void }[];
}

const showsSame = (live: LiveEngine, key: EngineKey | null): boolean =>
  live.identity === key?.identity && live.generation === key.generation;
const isFor = (live: LiveEngine, key: EngineKey | null): boolean =>
  live.uri === key?.uri && showsSame(live, key);

/**
 * Decides when the stage has a player, when that is replaced and when to give up. A stage has one live player, or two
 * for the moment in which the second gets ready, and none while it is out of sight.
 */
export function createStage(host: StageHost) {
  const view = createStore<StageView>(() => initialStageView);
  const surroundings: StageSurroundings = {
    appState: host.appState(),
    backgroundReady: host.backgroundReady(),
    isDetaching: false,
  };
  let inputs: VideoStageProps = { uri: null, title: '', active: false };
  let wanted: EngineKey | null = null;
  let current: LiveEngine | null = null;
  /** Whether the current player is the wanted one, or goes on until that has loaded. */
  let isInUse = false;
  /** Gets ready for a new address of what is being watched, so that it can take over without a break. */
  let heir: LiveEngine | null = null;
  let handover: ReturnType<typeof setTimeout> | undefined;
  let generation = 0;
  let latestIdentity: string | null = null;
  let failedUri: string | null = null;
  let hasLeftWithoutBackground = false;
  let returnFrame = 0;
  let askingAgain: ReturnType<typeof setTimeout>[] = [];
  let stallWatch: { live: LiveEngine | null; timer?: ReturnType<typeof setTimeout> } = { live: null };

  const identityOf = ({ playbackIdentity = 'video-stage' }: VideoStageProps) => String(playbackIdentity);
  const publicVideo = () => {
    const { uri, publicVideoId, active } = inputs;
    return uri && publicVideoId
      ? { uri, publicVideoId, role: active ? ('active' as const) : ('next' as const) }
      : null;
  };

  const budget = createReloadBudget();
  const isInBackground = () => surroundings.appState === 'background';
  const retirement = createRetirement(isInBackground);
  const startTrace = createStartTrace(() => inputs.publicVideoId ?? identityOf(inputs));
  const gate = createProbeGate(refresh);
  const playback = createPlayback({
    view,
    inputs: () => inputs,
    backgroundReady: () => surroundings.backgroundReady,
    isInBackground,
    rebuild() {
      const isAffordable = budget.takeForReturn();
      if (isAffordable) reload();
      return isAffordable;
    },
  });

  function problem(): StageView['problem'] {
    const { uri, publicVideoId, isElsewhere } = inputs;
    if (!uri) return isElsewhere ? 'unavailable' : null;
    const state = publicVideoId && gate.stateOf(uri);
    if (state === 'unavailable') return 'unavailable';
    return uri === failedUri || state === 'unreached' ? 'failed' : null;
  }

  /** Tells the player that is there what to do now. Quick, for it runs before the screen is drawn. */
  function steer() {
    const { isAllowed, isMountable } = stageConditions(inputs, surroundings);
    gate.watch(isMountable ? publicVideo() : null);
    const { uri, publicVideoId } = inputs;
    const isOpen = uri !== null && (!publicVideoId || gate.stateOf(uri) === 'available');
    wanted =
      isMountable && isOpen && uri !== failedUri ? { uri, identity: identityOf(inputs), generation } : null;

    isInUse =
      current !== null &&
      (isFor(current, wanted) || (isAllowed && current.state === 'ready' && showsSame(current, wanted)));
    const engine = current && isInUse ? current.engine : null;
    playback.steer(engine, isAllowed);
    const isOtherContent = identityOf(inputs) !== latestIdentity;
    view.setState({
      engine,
      isAllowed,
      problem: problem(),
      ...(isOtherContent && { durationSec: 0, filmAspect: initialStageView.filmAspect }),
    });
    startTrace.follow({ isAllowed, isReady: current?.state === 'ready', hasUri: wanted !== null });
  }

  let isPaused = false;
  function tellPaused() {
    const { pausedChrome, hasUserStarted } = view.getState();
    const next = inputs.active && (pausedChrome || (inputs.autoplay === false && !hasUserStarted));
    if (next === isPaused) return;
    isPaused = next;
    inputs.onPausedChange?.(next);
  }

  /** Makes and retires players. */
  function renew() {
    if (current && !isInUse) retire(current);
    if (heir && !(current && isFor(heir, wanted))) dismissHeir();
    if (wanted && current && !heir && !isFor(current, wanted)) heir = prepareHeir(wanted, current.engine);
    if (wanted && !current) {
      const { uri, identity } = wanted;
      if (!budget.open(uri, identity === latestIdentity, view.getState().positionSec)) {
        giveUp(uri);
        return;
      }
      current = build(wanted);
      steer();
    }
    watchForStall();
    retirement.releaseSoon(
      surroundings.appState === 'active' && !surroundings.isDetaching && current?.state !== 'loading',
    );
  }

  function refresh() {
    steer();
    renew();
  }

  const make = (key: EngineKey): LiveEngine => ({
    ...key,
    engine: host.createEngine(key.uri, playback.metadata()),
    state: 'loading',
    listeners: [],
  });

  function build(key: EngineKey): LiveEngine {
    const live = make(key);
    install(live);
    view.setState({ isLoading: true });
    return live;
  }

  function install(live: LiveEngine) {
    const { engine, identity } = live;
    const isSameContent = identity === latestIdentity;
    if (!isSameContent) planAsking([]);
    latestIdentity = identity;
    playback.place(engine, isSameContent);
    live.listeners = [
      ...playback.listen(engine),
      engine.addListener('videoTrackChange', () => measure(engine)),
      engine.addListener('statusChange', ({ status, error }) => {
        if (status === 'readyToPlay') onReady(live);
        else if (status === 'loading') view.setState({ isLoading: true });
        if (status === 'error' || error) onError(live, error);
      }),
    ];
  }

  /**
   * An heir loads a little ahead of what is being watched. One that breaks is no loss as long as the old
   * address lasts.
   */
  function prepareHeir(key: EngineKey, watched: VideoEngine): LiveEngine {
    const live = make(key);
    const beginsAt = watched.position() + (watched.isPlaying() ? HANDOVER_LEAD_SEC : 0);
    live.engine.seek(beginsAt);
    live.listeners = [
      live.engine.addListener('statusChange', ({ status }) => {
        if (status !== 'readyToPlay' || handover) return;
        const waitSec = Math.max(0, beginsAt - watched.position());
        handover = lastingTimers.setTimeout(() => takeOver(live), waitSec * 1000);
      }),
    ];
    view.setState({ heir: live.engine });
    return live;
  }

  function leaveHeir(live: LiveEngine) {
    lastingTimers.clearTimeout(handover);
    handover = undefined;
    for (const listener of live.listeners) listener.remove();
    heir = null;
    view.setState({ heir: null });
  }

  function dismissHeir() {
    if (!heir) return;
    retirement.add(heir.engine);
    leaveHeir(heir);
  }

  function takeOver(live: LiveEngine) {
    leaveHeir(live);
    if (current) {
      view.setState({ positionSec: current.engine.position() });
      retire(current, true);
    }
    budget.open(live.uri, true, view.getState().positionSec);
    current = live;
    install(live);
    onReady(live);
  }

  function retire(live: LiveEngine, isFollowed = live.state === 'broken') {
    for (const listener of live.listeners) listener.remove();
    playback.retire(live.engine, isFollowed);
    view.setState({ isLoading: false, hasPicture: false });
    retirement.add(live.engine);
    if (current === live) current = null;
  }

  /** Some players know their picture's size before they are ready, others after. */
  function measure(engine: VideoEngine) {
    const filmAspect = engine.aspect();
    if (filmAspect) view.setState({ filmAspect });
  }

  function onReady(live: LiveEngine) {
    live.state = 'ready';
    budget.ready(view.getState().positionSec);
    playback.settle();
    startTrace.ready();
    measure(live.engine);
    view.setState({ isLoading: false, hasPicture: true, durationSec: live.engine.duration() });
    refresh();
  }

  function onError(live: LiveEngine, error: unknown) {
    live.state = 'broken';
    const { positionSec } = view.getState();
    if (budget.takeAfterError(positionSec)) reload();
    else giveUp(live.uri);
    inputs.onError?.(error, positionSec);
  }

  /** Makes another player for the same address. */
  function reload() {
    generation += 1;
    refresh();
  }

  /** The address gets no player any more, until the viewer asks for it or a few pauses have passed. */
  function giveUp(uri: string) {
    if (askingAgain.length === 0) planAsking(TRY_LATER_MS);
    failedUri = uri;
    startTrace.drop();
    refresh();
  }

  /** Begins anew with an address that was given up. */
  function revive() {
    budget.restart();
    failedUri = null;
    startTrace.retried();
    reload();
  }

  function askAgain() {
    gate.reconnect(publicVideo());
    if (inputs.uri !== null && inputs.uri === failedUri) revive();
  }

  function planAsking(pauses: number[]) {
    askingAgain.forEach(lastingTimers.clearTimeout);
    askingAgain = pauses.map((ms) => lastingTimers.setTimeout(askAgain, ms));
  }

  function onReconnect() {
    planAsking(ASK_AGAIN_MS);
    askAgain();
  }

  function watchForStall() {
    const isWaiting = current?.state === 'loading' && view.getState().isAllowed;
    const live = isWaiting ? current : null;
    if (live === stallWatch.live) return;
    clearTimeout(stallWatch.timer);
    stallWatch = { live };
    if (!live) return;
    stallWatch.timer = setTimeout(() => {
      if (budget.takeAfterStall()) reload();
      else giveUp(live.uri);
    }, budget.stallLimit(VIDEO_LOAD_STALL_MS));
  }

  function onAppState(next: AppStateStatus) {
    if (next === 'active') farewells.say();
    surroundings.backgroundReady = host.backgroundReady();
    const { backgroundReady } = surroundings;
    if (current && inputs.active) {
      applyVideoAudioSession(current.engine.player, { background: backgroundReady });
    }
    if (next !== 'active') {
      hasLeftWithoutBackground ||= !backgroundReady;
    } else if (hasLeftWithoutBackground) {
      hasLeftWithoutBackground = false;
      if (inputs.active) playback.returnPaused();
      surroundings.isDetaching = true;
      returnFrame = requestAnimationFrame(() => {
        surroundings.isDetaching = false;
        refresh();
      });
    }
    surroundings.appState = next;
    refresh();
  }

  return {
    view,
    seekTo: playback.seekTo,
    setRate: playback.setRate,

    /** Called with every change of the caller's wishes, first before the screen is drawn… */
    update(next: VideoStageProps): void {
      inputs = next;
      steer();
      tellPaused();
    },
    /** …and then after it. */
    afterDraw: renew,

    mount(): () => void {
      const ignoreAppState = host.onAppState(onAppState);
      const ignoreNetwork = host.onReconnect(onReconnect);
      const ignoreView = view.subscribe(tellPaused);
      return () => {
        ignoreAppState();
        ignoreNetwork();
        ignoreView();
        askingAgain.forEach(lastingTimers.clearTimeout);
        cancelAnimationFrame(returnFrame);
        clearTimeout(stallWatch.timer);
        gate.watch(null);
        playback.steer(null, false);
        dismissHeir();
        if (current) retire(current);
        retirement.releaseAll();
      };
    },

    /** Plays or pauses; where there is nothing to play, tries again. */
    toggle(): void {
      if (!view.getState().problem) {
        playback.toggle();
        return;
      }
      playback.letPlay();
      const video = publicVideo();
      if (video && inputs.uri !== failedUri) {
        gate.retry(video);
        refresh();
      } else {
        planAsking([]);
        revive();
      }
    },
  };
}

export type Stage = ReturnType<typeof createStage>;
