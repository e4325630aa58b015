#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"

#include <functional>
#include <memory>
#include <string>

enum class Group : int;
struct LoadoutData;

// What a drag on a screen rotates.
enum class ObjectDragType
{
	PlayerProfile = 0,
	Loadouts = 1,
	CharBuild = 2
};

// 3D characters behind the menu screens, on three stages: two characters beside the player's profile; a heister and a
// police officer back to back on the turntable of the loadouts; and the one whose build is being edited. Each stage
// slides in and out and can be rotated by dragging. Only one screen uses them at a time.
class Menu3DObjectsManager final : public engine::Component
{
public:
	// A complete character. Loading another one into the same holder destroys it first.
	struct SideHolder
	{
		engine::Ref<engine::SceneObject> Character;
		engine::Ref<engine::SceneObject> Mask;
		engine::Ref<engine::SceneObject> Primary;
		engine::Ref<engine::SceneObject> Secondary;
		engine::Ref<engine::SceneObject> Armour; // attached to the body's bones
		bool IsLoading = false;
	};

	// --- The stage of the profile ---
	void PlayerProfileEnter();
	void PlayerProfileExit();

	// --- The turntable ---
	void LoadoutEnter();
	void ShowRandomLoadout();
	void LoadoutExit();
	// Turns to the other side. With inForceRun, also during another animation.
	void Click(bool inForceRun);

	// --- The stage of the edited build; positions are local to its root ---
	void CharacterShow(const LoadoutData& inLoadout, const engine::Vector3& inToPosition, float inTime, bool inDoMove,
	                   int inPoseId);
	// Waits until no character is being loaded.
	void CharacterMove(float inDuration, const engine::Vector3& inToPosition, std::function<void()> inCallback = {});
	void CharacterHide(float inDuration, const engine::Vector3& inToPosition);
	void SetDefaultPose();
	void ChangeCurrentPose(int inId);
	void ChangeArmorSkin(const std::string& inCharId, int inSkinId);

	// --- Dragging; the angle is relative to the start of the drag, 1 for half the screen's width ---
	void StartDrag(ObjectDragType inType);
	void Drag(ObjectDragType inType, float inNewDeltaAngle);
	void FinishDrag(ObjectDragType inType);

	// Returns a random one of the player's builds for that side. Without any, returns the default build of the side's
	// first character.
	static LoadoutData GetRandomLoadout(Group inItemGroup);
	// Converts the ID of a pose that players own to the animator's value. Negative IDs give the default pose.
	static int GetCharacterPose(int inId) { return inId < 0 ? DEFAULT_POSE : inId + FIRST_OWNED_POSE; }

	// --- From the scene: the stages, their characters, and the positions where they are shown and hidden ---
	engine::Ref<engine::SceneObject> HeisterRoot;
	engine::Ref<engine::SceneObject> CopRoot;
	engine::Ref<engine::SceneObject> MainMenuRoot;
	engine::Ref<engine::SceneObject> MainMenuHide;
	engine::Ref<engine::SceneObject> MainMenuShow;
	engine::Ref<engine::SceneObject> LoadoutRoot;
	engine::Ref<engine::SceneObject> LoadoutRootHeister;
	engine::Ref<engine::SceneObject> LoadoutRootCop;
	engine::Ref<engine::SceneObject> LoadoutHide;
	engine::Ref<engine::SceneObject> LoadoutShow;
	engine::Ref<engine::SceneObject> LoaodutBuildRoot;
	engine::Ref<engine::SceneObject> LoaodutBuildShow;
	engine::Ref<engine::SceneObject> LoaodutBuildHide;
	engine::Ref<engine::SceneObject> ConfigShow;
	engine::Ref<engine::SceneObject> ZoomShow;
	engine::Ref<engine::SceneObject> PoseShow; // farther away, to show the whole body
	float RotationAngle = 150.0f;              // turntable yaw that faces the police officer

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// 1 for the heister, 0 for the police officer.
	void SelectGroupLoadout(int inIsHeister);
	void ResetLoadout() {}

private:
	static constexpr int DEFAULT_POSE = 1;
	static constexpr int FIRST_OWNED_POSE = 10;

	using SideHolderPtr = std::shared_ptr<SideHolder>;
	using LoadingTask = engine::TaskOf<engine::Ref<engine::SceneObject>>;

	// --- Assembling characters ---
	engine::Task LoadFullCharacterMain(SideHolderPtr outHolder, LoadoutData inLoadout,
	                                   engine::Ref<engine::SceneObject> inHeisterRoot,
	                                   engine::Ref<engine::SceneObject> inCopRoot);
	engine::Task LoadFullCharacterBuild(SideHolderPtr outHolder, LoadoutData inLoadout,
	                                    engine::Ref<engine::SceneObject> inRoot, int inPose);
	engine::Task Assemble(SideHolderPtr outHolder, LoadoutData inLoadout, engine::Ref<engine::SceneObject> inRoot,
	                      int inPose);
	LoadingTask Load(std::string inFolder, std::string inName, engine::Ref<engine::SceneObject> inTransform);
	LoadingTask LoadPart(std::string inFolder, std::string inName, engine::Ref<engine::SceneObject> inBody,
	                     std::string inPlace, int inSkinId);
	LoadingTask LoadArmour(std::string inName, engine::Ref<engine::SceneObject> inBody, int inSkinId);
	engine::Task UnloadUnusedAssets(int inTaskID);
	static void SetPose(engine::SceneObject& outCharacter, const std::string& inPrimaryItemId, bool inIsFemale,
	                    int inPose);
	static void SetSecondaryPose(engine::SceneObject& outCharacter, const std::string& inSecondaryItemId);

	// --- Moving the stages ---
	engine::Task LoadProfileCharacters(int inTaskID);
	engine::Task ShowCharacter(LoadoutData inLoadout, engine::Vector3 inToPosition, float inTime, bool inDoMove,
	                           int inPose);
	engine::Task MoveCharacter(float inDuration, engine::Vector3 inToPosition, std::function<void()> inCallback);
	// The stage can be rotated once it has arrived.
	void SlideIn(engine::SceneObject& outRoot, const engine::Vector3& inToPosition, double inSeconds,
	             std::function<void()> inCallback = {});
	void SlideOut(engine::SceneObject& outRoot, const engine::Vector3& inToPosition, double inSeconds);
	void TurnTurntable(float inYaw, double inSeconds);
	engine::SceneObject* RootOf(ObjectDragType inType) const;
	void ShowPose(int inPose);
	// Hides the secondary weapon in poses that players own, which leave no hand free for it.
	static void UpdateSecondaryVisibility(const SideHolder& inCharacter, int inPose);

	SideHolderPtr _heisterMenu = std::make_shared<SideHolder>();
	SideHolderPtr _copMenu = std::make_shared<SideHolder>();
	SideHolderPtr _heisterLoadout = std::make_shared<SideHolder>(); // also for the edited build
	SideHolderPtr _copLoadout = std::make_shared<SideHolder>();
	float _startDragAngle = 0.0f;
	bool _allowDrag = false;
	int _charLoading = 0; // running loads for the build's stage
	bool m_IsShownInProfile = false;
	int m_AssetsTaskID = 0;
	int m_TaskID = 0; // ID of the profile's latest load
};
