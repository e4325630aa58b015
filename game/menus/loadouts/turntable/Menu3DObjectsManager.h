#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"

#include <functional>
#include <memory>
#include <string>

enum class Group : int;
struct LoadoutData;

// What a drag on a screen turns.
enum class ObjectDragType
{
	PlayerProfile = 0,
	Loadouts = 1,
	CharBuild = 2
};

// The characters behind the menus' screens, on three stages: two of them beside the player's profile, a heister and a
// policeman back to back on the turntable of the loadouts, and the one whose build is being changed. Each stage slides
// in and out and can be turned by hand; one screen at a time drives them.
class Menu3DObjectsManager final : public engine::Component
{
public:
	// A whole character. Putting another one together for the same holder destroys all of it first.
	struct SideHolder
	{
		engine::Ref<engine::SceneObject> Character;
		engine::Ref<engine::SceneObject> Mask;
		engine::Ref<engine::SceneObject> Primary;
		engine::Ref<engine::SceneObject> Secondary;
		engine::Ref<engine::SceneObject> Armour; // on the body's bones
		bool IsLoading = false;
	};

	// --- The profile's stage ---
	void PlayerProfileEnter();
	void PlayerProfileExit();

	// --- The turntable ---
	void LoadoutEnter();
	void ShowRandomLoadout();
	void LoadoutExit();
	// 1 is the heister, 0 the policeman.
	void SelectGroupLoadout(int inIsHeister);
	// To the other side; forced also while it is still moving.
	void Click(bool inForceRun);
	void ResetLoadout() {}

	// --- The stage of the build that is changed. Places are local ones of its root. ---
	void CharacterShow(const LoadoutData& inLoadout, const engine::Vector3& inToPosition, float inTime, bool inDoMove,
	                   int inPoseId);
	// Once no character is being put together.
	void CharacterMove(float inDuration, const engine::Vector3& inToPosition, std::function<void()> inCallback = {});
	void CharacterHide(float inDuration, const engine::Vector3& inToPosition);
	void SetDefaultPose();
	void ChangeCurrentPose(int inId);
	void ChangeArmorSkin(const std::string& inCharId, int inSkinId);

	// --- By hand; the angle is a part of `RotationAngle`, counted from where the drag began ---
	void StartDrag(ObjectDragType inType);
	void Drag(ObjectDragType inType, float inNewDeltaAngle);
	void FinishDrag(ObjectDragType inType);

	// A stored build of a character of that group; the first character's default one when there is none.
	static LoadoutData GetRandomLoadout(Group inItemGroup);
	// Of the animator, for one that players own; below 0 the usual one.
	static int GetCharacterPose(int inId) { return inId < 0 ? DEFAULT_POSE : inId + FIRST_OWNED_POSE; }

	// --- From the scene: the stages with those who stand on them, and where they are seen and hidden ---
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
	engine::Ref<engine::SceneObject> PoseShow; // farther away: a pose is seen from head to foot
	float RotationAngle = 150.0f;              // the turntable's yaw that faces the policeman

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	static constexpr int DEFAULT_POSE = 1;
	static constexpr int FIRST_OWNED_POSE = 10;

	using Whole = std::shared_ptr<SideHolder>;
	using Loaded = std::shared_ptr<engine::Ref<engine::SceneObject>>; // of one task alone

	// --- Putting characters together ---
	engine::Task LoadFullCharacterMain(Whole outHolder, LoadoutData inLoadout,
	                                   engine::Ref<engine::SceneObject> inHeisterRoot,
	                                   engine::Ref<engine::SceneObject> inCopRoot);
	engine::Task LoadFullCharacterBuild(Whole outHolder, LoadoutData inLoadout, engine::Ref<engine::SceneObject> inRoot,
	                                    int inPose);
	engine::Task Assemble(Whole outHolder, LoadoutData inLoadout, engine::Ref<engine::SceneObject> inRoot, int inPose);
	engine::Task Load(std::string inFolder, std::string inName, engine::Ref<engine::SceneObject> inTransform,
	                  Loaded outLoaded);
	engine::Task LoadPart(std::string inFolder, std::string inName, engine::Ref<engine::SceneObject> inBody,
	                      std::string inPlace, int inSkinId, Loaded outLoaded);
	engine::Task LoadArmour(std::string inName, engine::Ref<engine::SceneObject> inBody, int inSkinId,
	                        Loaded outLoaded);
	engine::Task UnloadUnusedAssets(int inTaskID);
	static void SetPose(engine::SceneObject& outCharacter, const std::string& inPrimaryItemId, bool inIsFemale,
	                    int inPose);
	static void SetSecondaryPose(engine::SceneObject& outCharacter, const std::string& inSecondaryItemId);

	// --- Moving the stages ---
	engine::Task LoadProfileCharacters(int inTaskID);
	engine::Task ShowCharacter(LoadoutData inLoadout, engine::Vector3 inToPosition, float inTime, bool inDoMove,
	                           int inPose);
	engine::Task MoveCharacter(float inDuration, engine::Vector3 inToPosition, std::function<void()> inCallback);
	// Can be turned once it has arrived.
	void SlideIn(engine::SceneObject& outRoot, const engine::Vector3& inToPosition, double inSeconds,
	             std::function<void()> inCallback = {});
	void SlideOut(engine::SceneObject& outRoot, const engine::Vector3& inToPosition, double inSeconds);
	void TurnTurntable(float inYaw, double inSeconds);
	engine::SceneObject* RootOf(ObjectDragType inType) const;
	void ShowPose(int inPose);
	// Poses that players own leave no hand for a second weapon.
	static void FreeHands(const SideHolder& inCharacter, int inPose);

	Whole _heisterMenu = std::make_shared<SideHolder>();
	Whole _copMenu = std::make_shared<SideHolder>();
	Whole _heisterLoadout = std::make_shared<SideHolder>(); // also of the build that is changed
	Whole _copLoadout = std::make_shared<SideHolder>();
	float _startDragAngle = 0.0f;
	bool _allowDrag = false;
	int _charLoading = 0; // of the build's stage
	bool m_IsShownInProfile = false;
	int m_AssetsTaskID = 0;
	int m_TaskID = 0; // of the profile's latest load
};
