import type { Load } from './useLoad';

type Shown = Omit<Load<unknown>, 'update'>;

/** A load with what is drawn beside it: a pull, or another try, asks for all of it. */
export const withRest = <Main extends Shown>(main: Main, ...rest: Pick<Shown, 'reload'>[]) => ({
  ...main,
  refresh() {
    main.refresh();
    for (const { reload } of rest) reload();
  },
  async reload() {
    await Promise.all([main, ...rest].map(({ reload }) => reload()));
  },
});

/** A list under a head with a load of its own, drawn as one: a filter loads only the list anew. */
export const withHead = (head: Shown, list: Shown) => ({
  ...withRest(list, head),
  data: head.data && list.data,
  error: (head.data ? null : head.error) ?? list.error,
});
