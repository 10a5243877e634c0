/** Sizes and delays of single components, and the options of the reader's settings. */
export const components = {
  tabBar: { height: 49, redDot: 8, playingDot: 6 },
  badge: { height: 18, minWidth: 18, paddingX: 6 },
  listItem: { height: 52, chatRow: 64, avatarChat: 44, chevron: 16 },
  button: { heightLg: 48, heightMd: 40, heightSm: 32, paddingX: 16 },
  input: { height: 44 },
  imageMessage: {
    pageIndicator: { height: 24, autoHideDelay: 1200 },
    actionPad: { diameter: 56, iconSize: 24, iconStroke: 2 },
  },
  segmentedControl: { height: 32 },
  filterChip: { height: 30, edgeFade: { width: 24 } },
  messageActionMenu: { selected: { outlineWidth: 1.5 } },
  conversationProfileCard: { avatar: 72, headerAvatar: 36, bubbleAvatar: 32 },
  toast: { paddingX: 16, paddingY: 10 },
  reader: {
    font: {
      options: { system: { nativeFamily: null }, 'tsanger-yumo': { nativeFamily: 'TsangerYuMo-W02' } },
      defaultId: 'system',
    },
    settings: {
      fontSize: { options: [14, 16, 18, 20, 24, 28, 32], default: 24 },
      // Multiples of the font size.
      lineHeight: { options: [1.5, 1.75, 2, 2.4], default: 1.75 },
      letterSpacing: { options: [0, 0.02, 0.05], default: 0 },
      pageWidth: { options: ['narrow', 'medium', 'wide'], default: 'medium' },
      background: {
        options: {
          lotion: '#faf9f5',
          'last-straw': '#e3dacc',
          salt: '#f0eee6',
          'super-silver': '#ededed',
          'peek-a-blue': '#c7dedc',
          'dust-of-the-moon': '#cacadb',
          'white-truffle': '#efddcf',
          sooty: '#141414',
          noir: '#2c2b26',
        },
        default: 'noir',
      },
      textColor: {
        options: {
          // Not a colour: the reader chooses one that fits the background.
          auto: '按背景自动选择成对 ink',
          'light-lotion': '#faf9f5',
          'light-salt': '#f0eee6',
          'light-silver': '#ededed',
          'light-moon': '#cacadb',
          'dark-sooty': '#141414',
          'dark-noir': '#2c2b26',
          'dark-soft': '#393836',
        },
        default: 'auto',
      },
      paragraphSpacing: { value: 'comfortable', locked: true },
      alignment: { options: ['left', 'justify'], default: 'justify' },
    },
  },
  skeleton: { radius: 6, shimmer: 1200 },
  videoFeed: { progress: 2, progressDragging: 4 },
  ebookGrid: { gutter: 12 },
  zenHome: { trackRow: 56, headerButtons: { shuffle: { w: 44, h: 40 }, play: { w: 56, h: 40 } } },
  nowPlaying: { coverRadius: 10, playButton: 64, skipButton: 48 },
  meHeader: { avatar: 56 },
  profileQrScanner: { scanner: { frame: 264 } },
  walletBuckets: { barHeight: 8 },
} as const;
