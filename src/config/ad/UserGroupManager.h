#pragma once
// UserGroupManager knows the two groups by which offers are chosen: the server's, and one that follows from how soon
// after installing the player first paid. The second only ever rises.

#include "framework/Singleton.h"
#include "framework/text/Enum.h"

NAMED_ENUM(enum class, CommercialUserType, JustEntered = 101, NotPaidWithin96hours = 201,
           FirstPayBetween24To48Hours = 301, FirstPayBetween48To72Hours, FirstPayBetween72To96Hours,
           FirstPayOver96Hours, FirstPayWithin24hours = 401)

class UserGroupManager : public Manager<UserGroupManager> {
 public:
  void Init();  // fills in what a new save lacks

  int UserGroup() const;
  int SubUserGroup() const;
  std::string GetPlatformUserGroupString() const { return Format("{0}_{1}", {UserGroup(), SubUserGroup()}); }

  void SetSubUserGroup(CommercialUserType type);  // never a lower one, nor one that has no settings
  void UpdateSubUserGroup();                      // by the time that has passed
  void OnRevenueCounted();                        // in the step that does it, so that the save has both or neither

 protected:
  void Awake() override;

 private:
  void OnConfigHubUpdated();
};
