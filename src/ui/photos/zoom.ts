const MAX_ZOOM = 5;
export const TAP_ZOOM = 2.5;

/** A hair above life size still counts as not zoomed. */
export const isZoomed = (scale: number) => {
  'worklet';
  return scale > 1.02;
};

export const clampZoom = (scale: number) => {
  'worklet';
  return Math.min(Math.max(scale, 1), MAX_ZOOM);
};

/** How far a box of this size may move along one axis and still cover its frame. */
export const clampShift = (shift: number, size: number, scale: number) => {
  'worklet';
  const most = (size * (scale - 1)) / 2;
  return Math.min(Math.max(shift, -most), most);
};
