import type { Area } from './presses';

const cover = document.createElement('div');
// Above the layers, which the page holds too.
Object.assign(cover.style, { position: 'fixed', zIndex: 10_000, display: 'none' });
document.body.append(cover);

const letThrough = (value: 'auto' | 'none') => () => {
  cover.style.pointerEvents = value;
};
// A touch finds what it scrolls once it moves, and what it presses once it ends.
cover.addEventListener('touchstart', letThrough('none'), { passive: true });
cover.addEventListener('touchend', letThrough('auto'));
cover.addEventListener('touchcancel', letThrough('auto'));
// Whoever turns the wheel has looked.
cover.addEventListener('wheel', () => coverArea(null), { passive: true });

/** What lies there takes no press. */
export function coverArea(area: Area | null) {
  cover.style.display = area ? 'block' : 'none';
  for (const [side, length] of Object.entries(area ?? {}))
    cover.style.setProperty(side, `${length}px`);
}

export function refusePresses(_refuses: unknown, onRefused: () => void) {
  cover.addEventListener('click', onRefused);
  return {};
}
