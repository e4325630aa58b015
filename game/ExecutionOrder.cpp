#include "game/ExecutionOrder.h"

#include "engine/core/ComponentType.h"

#include <iterator>

namespace
{

// Lower numbers wake, start and update first; a class that is not listed has number 0.
constexpr engine::ExecutionEntry EXECUTION_ORDER[] = {
    {"Canvas", -1001},              // rectangles hang on it
    {"UiRect", -1000},              // whoever wakes after it reads places
    {"ComponentInitializer", -200}, // what it takes away never wakes
    {"InputManager_Wrapper", -100}, // everybody asks it
    // Whoever has a brain registers it with these when it wakes.
    {"BrainManager_Component", -90},
    {"TeamAIManager_Component", -90},
    {"SightEngine", -90},
    {"HearEngine", -90},
    {"BattleManager", -90},
    {"BattleManagerMultiplayer", -90},
    {"CoverManager", -90},
    {"ButtonManager", -90},        // the buttons on the screen register with it
    {"CameraProfileManager", -60}, // cameras register with it when they wake
    {"HumanBrain_Component", -50}, // the statuses look for the brain when they wake
    {"PlayerBrain_Component", -50},
    {"FriendBrain_Component", -50},
    {"TripMineBrain_Component", -50},
    {"ShooterSpring", -40},        // weapons tune it when they are switched on
    {"RagdollPart", -10},          // the body sets its parts upright when it wakes
    {"WeaponController", 10},      // its shooter is ready by then
    {"PlayRandomClip", 10},        // its source can play by then
    {"SettingsManager", 50},       // its tabs have joined their group by then
    {"SettingsGeneral", 50},       // a press that closes its credits shall not close the settings, too
    {"UiLoadoutBuildManager", 50}, // its tabs, too
    {"PlayerProfileManager", 50},  // and its
    {"OutlineCamera", 60},         // the weapon has widened or narrowed the view by then
    {"MainContextView", 100},      // starts the server with everything that stands below it
};

} // namespace

void SetUpExecutionOrder()
{
	engine::ComponentRegistry::SetExecutionOrder(EXECUTION_ORDER, std::size(EXECUTION_ORDER));
}
