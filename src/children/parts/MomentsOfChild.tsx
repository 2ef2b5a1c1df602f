/*
 * Shows the strip of a child's Moments when there are some, and one viewer that is fed from two
 * sources: the items played from the strip, kept here as state, and the story held by the moments
 * object passed in. What was played from the strip wins over the story. Closing the viewer tells
 * both sources and asks for fresh data.
 */
import type { Href } from 'expo-router';
import { useState } from 'react';

import type { Moment } from '@/data/moments';
import { MomentStrip } from '@/moments/MomentStrip';
import { T } from '@/theme/tokens';
import { initialsOf, MomentViewer, nameOf } from '@/ui';

import type { ChildDetail } from '../childFacts';
import type { ChildMoments } from '../useChildMoments';

type Props = { child: ChildDetail; moments: ChildMoments; onOpen: (href: Href) => void };

/** The latest Moments below the child's name, and the story that they or its picture start. */
export function MomentsOfChild({ child, moments, onOpen }: Props) {
  const [played, setPlayed] = useState<{ items: Moment[]; startId: string } | null>(null);
  // Counts how often the viewer was closed. The strip gets the number as its refreshKey, so it
  // changes after every viewing.
  const [watched, setWatched] = useState(0);
  const { total, story } = moments;
  const close = () => {
    moments.close();
    setPlayed(null);
    setWatched((times) => times + 1);
    moments.reload();
  };
  const seeAll = () =>
    onOpen({
      pathname: '/moments',
      params: { studentId: child.id, studentName: nameOf(child) },
    });
  return (
    <>
      {total > 0 && (
        <MomentStrip
          studentId={child.id}
          total={total}
          refreshKey={watched}
          onPlay={(items, startId) => setPlayed({ items, startId })}
          onSeeAll={seeAll}
        />
      )}
      <MomentViewer
        visible={!!played || !!story}
        items={played?.items ?? story?.items ?? []}
        startId={played?.startId}
        mode={played ? 'browse' : (story?.mode ?? 'browse')}
        childName={child.first_name}
        childInitials={initialsOf(child)}
        childPhotoUrl={child.photo_url}
        childColor={T.pink}
        onClose={close}
        onSeen={() => moments.markSeen(child.id)}
        onDeleted={moments.reload}
        onSeeAll={() => {
          // Closes first, so that the viewer is not left open over the screen that seeAll goes to.
          close();
          seeAll();
        }}
      />
    </>
  );
}
