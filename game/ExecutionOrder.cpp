#include "game/ExecutionOrder.h"

#include "engine/core/ComponentType.h"

#include <iterator>

namespace
{

// Classes with lower numbers are created, started and updated first. A class that is not listed has number 0.
constexpr engine::ExecutionEntry EXECUTION_ORDER[] = {
    {"Canvas", -1001},              // UI rectangles depend on it
    {"UiRect", -1000},              // others read positions when they are created
    {"ComponentInitializer", -200}, // removes components before they are created
    {"InputManager_Wrapper", -100}, // read by most classes
    // Brains register with these when they are created.
    {"BrainManager_Component", -90},
    {"TeamAIManager_Component", -90},
    {"SightEngine", -90},
    {"HearEngine", -90},
    {"BattleManager", -90},
    {"BattleManagerMultiplayer", -90},
    {"CoverManager", -90},
    {"ButtonManager", -90},        // on-screen buttons register with it
    {"CameraProfileManager", -60}, // cameras register with it when they are created
    {"HumanBrain_Component", -50}, // health components look for the brain when created
    {"PlayerBrain_Component", -50},
    {"FriendBrain_Component", -50},
    {"TripMineBrain_Component", -50},
    {"ShooterSpring", -40},        // weapons configure it when they are enabled
    {"RagdollPart", -10},          // the ragdoll resets its parts when it's created
    {"WeaponController", 10},      // the shooter must exist
    {"PlayRandomClip", 10},        // the audio source must exist
    {"SettingsManager", 50},       // its tabs must have joined their group
    {"SettingsGeneral", 50},       // the press that closes the credits mustn't close settings
    {"UiLoadoutBuildManager", 50}, // its tabs must have joined their group
    {"PlayerProfileManager", 50},  // its tabs must have joined their group
    {"OutlineMesh", 55},           // after the camera has moved
    {"OutlineCamera", 60},         // after weapons have changed the field of view
    {"MainContextView", 100},      // starts the server with everything below it
};

} // namespace

void SetUpExecutionOrder()
{
	engine::ComponentRegistry::SetExecutionOrder(EXECUTION_ORDER, std::size(EXECUTION_ORDER));
}
