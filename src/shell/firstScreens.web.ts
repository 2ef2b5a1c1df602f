/**
 * In a browser the code of a screen comes when the screen is drawn, and React holds back whatever
 * replaces a spinner for 300 ms: what a start may lead to is fetched beside the session.
 */
export const fetchFirstScreens = () =>
  Promise.allSettled([
    import('@/routes/index'),
    import('@/routes/login'),
    import('@/routes/(tabs)/_layout'),
  ]);
