#pragma once
// QueuedEvents are those that the EventDispatcher keeps for its next frame. Their listeners may count them in the save,
// so whoever writes the save has them delivered first.

namespace QueuedEvents {

bool Any();
// Also what the listeners raise meanwhile. An error of one ends the delivery, and the rest waits. Main thread only.
void Deliver();

}  // namespace QueuedEvents
