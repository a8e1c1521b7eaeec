/*
 * Passes a trigger on to a subject; a null one is ignored.
 */
#include "core/events/EventSpawner.h"

#include "core/events/Subject.h"

void EventSpawner::Trigger(ISubject* subject) {
    if (subject) subject->Trigger();
}
