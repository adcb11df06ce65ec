#pragma once
// What happens when the player arrives, one thing after the other: what they came home for, or else the next movie or
// step of the tutorial, and then the popups that have been waiting.

namespace BackHomeLogic {

Task<> EnterHome();  // after loading
Task<> BackHome();   // from the board
Task<> EnterGamePopUIViewLogic();
Task<> LevelUpPopUIViewLogic();

Task<> GuideLogic(bool isEnterHome);
// Starts the first piece of guidance that is due at home. False when there is none.
bool CheckMainGuide(bool isEnterHome, bool checkLevel);

}  // namespace BackHomeLogic
