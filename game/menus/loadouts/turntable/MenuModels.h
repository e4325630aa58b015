#pragma once

#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <memory>
#include <string>
#include <vector>

class ISceneRotator;

// Assembles characters for menus from body, mask, armour and weapons, and loads one model at a time. For a whole
// character, call `LoadItem` for each of its parts in sequence, and take the result from `LastLoadedSceneObject` right
// after each:
//
//     co_await models->StartTask(models->LoadItem("Rigby", ItemType::Character, SideFilter::Heister, true, character,
//         root, false, true, 0));
//     SceneObject* body = models->LastLoadedSceneObject();
//
// Loads must not overlap: callers use `IsLoading` as a lock, and set it themselves (see PreviewLoadLock).
class MenuModels final : public Singletons::ComponentSingleton<MenuModels>
{
public:
	using ItemType = SpriteLoader::ItemType;
	using SideFilter = SpriteLoader::SideFilter;
	using SceneObjects = std::shared_ptr<std::vector<engine::Ref<engine::SceneObject>>>;

	static constexpr int NumberOfPoses = 3; // no effect; `Poses` in Rules.json decides
	static constexpr int PosesRandomEdge = 4;
	static const std::string MenuCharacters;
	static const std::string MenuWeapons;
	static const std::string MenuMasks;
	static const std::string MenuArmor;

	// The character that is assembled for a side. Its parts stay until a load replaces them.
	struct SideHolder
	{
		engine::Ref<engine::SceneObject> m_Character;
		engine::Ref<engine::SceneObject> m_Mask;
		engine::Ref<engine::SceneObject> m_Primary;
		engine::Ref<engine::SceneObject> m_Secondary;
		SceneObjects m_Armors = std::make_shared<SceneObjects::element_type>(); // attached to the body's bones
		std::string m_ArmorName;                                                // requested last
		int m_Pose = 0;
	};

	// inItem is the name of an ID, "Rigby" or "M16". The item goes to the side's current character. With
	// inDestroyPreviousCharacter, a new character takes over the items of the previous one, which is destroyed. With
	// inIsFirstLoad, the pose is chosen at random.
	engine::Task LoadItem(std::string inItem, ItemType inType, SideFilter inSideFilter, bool inIsFirstLoad,
	                      PlayerDefs::PlayerCharacter inPlayerCharacter,
	                      engine::Ref<engine::SceneObject> inRootTransform, bool inApplySidePosition,
	                      bool inDestroyPreviousCharacter, int inSkinID);

	// Result of the last `LoadItem`, or nullptr if it loaded nothing. For an armour, the part on the body.
	engine::SceneObject* LastLoadedSceneObject() const { return m_LastLoadedSceneObject.Get(); }
	// All armour parts on the body to which one was added last.
	const SceneObjects& LastLoadedSceneObjects() const { return m_LastLoadedSceneObjects; }

	// Lock for loading a whole character. Callers set and check it.
	bool IsLoading() const { return m_IsLoading; }
	void SetIsLoading(bool inIsLoading) { m_IsLoading = inIsLoading; }
	// Whether the local player's own character is loaded. Loads of other characters wait for that.
	bool IsPlayerLoaded() const { return m_IsPlayerLoaded; }
	void SetIsPlayerLoaded(bool inIsLoaded) { m_IsPlayerLoaded = inIsLoaded; }

	engine::SceneObject* GetRootTransform(SideFilter inSideFilter, engine::SceneObject* inRootTransform) const;
	SideHolder* GetSideHolder(SideFilter inSideFilter);
	// Waits until all textures of the object are loaded.
	static engine::Task WaitForResources(engine::Ref<engine::SceneObject> inObject);

	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetLastLoadedSceneObject(engine::SceneObject* inObject) { m_LastLoadedSceneObject = inObject; }
	void SetLastLoadedSceneObjects(SceneObjects inObjects) { m_LastLoadedSceneObjects = std::move(inObjects); }
	void RotateToModel(SideFilter inSideFilter);
	void RootsSetActive(bool inIsActive);
	static void SetCharacterPosition(SideFilter inSideFilter, engine::SceneObject& outCharacter);
	static int GetPose(int inCategory);

private:
	// How to attach a part.
	struct Order
	{
		SideHolder* Holder = nullptr;
		PlayerDefs::PlayerCharacter Character{};
		bool DestroysPrevious = false;
	};

	engine::Task Load(std::string inFolder, std::string inName);
	engine::Task LoadCharacter(std::string inItem, Order inOrder, engine::Ref<engine::SceneObject> inParent);
	engine::Task LoadPrimaryWeapon(std::string inItem, Order inOrder);
	engine::Task LoadSecondaryWeapon(std::string inItem, Order inOrder);
	engine::Task LoadMask(std::string inItem, Order inOrder);
	engine::Task LoadArmor(std::string inItem, Order inOrder);
	engine::Task UnloadUnusedAssets(int inTaskID);
	engine::Task ShowPose(engine::Ref<engine::SceneObject> inBody, int inPose, bool inIsFemale);

	void SetAnimPose(SideHolder& outHolder, engine::SceneObject* inBody, const Order& inOrder);
	static void SetAnimWeapon(const std::string& inWeapon, engine::SceneObject* outBody);
	static void PositionItem(engine::SceneObject* outItem, engine::SceneObject* inBody, const char* inPlace);
	static void PositionMask(engine::SceneObject* outMask, engine::SceneObject* inBody,
	                         PlayerDefs::PlayerCharacter inCharacter);
	static void Replace(engine::Ref<engine::SceneObject>& outPlace, engine::SceneObject& inLoaded,
	                    const Order& inOrder);
	static void DestroyArmors(SideHolder& outHolder);

	engine::Ref<engine::SceneObject> m_CharactersRoot;
	engine::Ref<engine::SceneObject> m_CharactersRootHeister;
	engine::Ref<engine::SceneObject> m_CharactersRootCop;
	engine::Ref<ISceneRotator> m_SceneRotator; // may be nullptr

	SideHolder m_Heister;
	SideHolder m_Cop;
	engine::Ref<engine::SceneObject> m_LoadedGO; // result of the running load
	bool m_IsFirstLoad = false;
	engine::Ref<engine::SceneObject> m_LastLoadedSceneObject;
	SceneObjects m_LastLoadedSceneObjects = std::make_shared<SceneObjects::element_type>();
	int m_TaskID = 0; // cancels older loads
	int m_SkinID = 0;
	bool m_IsLoading = false;
	bool m_IsPlayerLoaded = false;
};
