#pragma once
// An edition of the game may have no server, no store or no videos. What can't work without them isn't offered: a node
// says in its template what it needs, and stays hidden where that is missing. Groups close the gap.
//   <Use template="Common/GreenButton" name="ButtonSend"><Offered with="Server"/></Use>
//   <Text name="Hint" text="&amp;key.UI_well_alone"><Offered without="Server"/></Text>
// A text may say something else there instead:
//   <Text name="End" text="&amp;key.UI_well_events"><Offered with="Server" otherwise="&amp;key.UI_well_alone"/></Text>
// Code that puts a window together asks the same question: EditionHas(Service::Store).

#include "engine/scene/Component.h"

enum class Service {
  None,
  Server,  // the settings name one, whether it can be reached just now or not
  Store,   // it takes money
  Videos,
  Vibration,  // a developer reads it in the log
};

bool EditionHas(Service service);

class Offered : public Component {
 public:
  Service with = Service::None, without = Service::None;
  std::string otherwise;  // the text in place of hiding
  FIELDS(Offered, with, without, otherwise)

 protected:
  void Awake() override;
  void OnEnable() override;  // whoever has shown the node since

 private:
  bool IsOffered() const;
};
