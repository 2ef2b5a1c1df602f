import { type ComponentType, lazy, Suspense, useState } from 'react';

/** A part whose code is loaded when it is first drawn. */
export function lazyPart<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
) {
  const Part = lazy(load) as unknown as ComponentType<Props>;
  return function LazyPart(props: Props) {
    return (
      <Suspense fallback={null}>
        <Part {...props} />
      </Suspense>
    );
  };
}

/** A layer whose code is loaded when it is first wanted; from then on it keeps its state. */
export function lazyLayer<Props extends { visible: boolean }>(
  load: () => Promise<{ default: ComponentType<Props> }>,
) {
  const Layer = lazy(load) as unknown as ComponentType<Props>;
  return function LazyLayer(props: Props) {
    const [wanted, setWanted] = useState(props.visible);
    if (props.visible && !wanted) setWanted(true);
    return (
      wanted && (
        <Suspense fallback={null}>
          <Layer {...props} />
        </Suspense>
      )
    );
  };
}
