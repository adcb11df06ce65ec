#pragma once

class DecoNode;

// All that follows the player's choice of a design. The save has it, with its rewards, before the first wait; the rest
// tells of it: the building grows, somebody comments, rewards fly, and the camera goes on to the next point or the fog
// lifts from the next area. It ends with the home screen back in its place.
Task<> PlayBuilding(Ref<DecoNode> node, int itemId);
