#pragma once

#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <memory>
#include <string>
#include <vector>

class SceneRotator;

// Puts characters together for menus, one model at a time: body, mask, armour and weapons, each read when it is asked
// for. Who wants a whole character calls `LoadItem` for each of its things, one after the other, and takes what came
// from `LastLoadedSceneObject` right after each:
//
//     co_await models->StartTask(models->LoadItem("Rigby", ItemType::Character, SideFilter::Heister, true, character,
//         root, false, true, 0));
//     SceneObject* body = models->LastLoadedSceneObject();
//
// Loads never overlap: callers take turns by `IsLoading`, which only they set.
class MenuModels final : public Singletons::ComponentSingleton<MenuModels>
{
public:
	using ItemType = SpriteLoader::ItemType;
	using SideFilter = SpriteLoader::SideFilter;
	using SceneObjects = std::shared_ptr<std::vector<engine::Ref<engine::SceneObject>>>;

	static constexpr int NumberOfPoses = 3; // changes nothing: `Poses` in Rules.json does
	static constexpr int PosesRandomEdge = 4;
	static const std::string MenuCharacters;
	static const std::string MenuWeapons;
	static const std::string MenuMasks;
	static const std::string MenuArmor;

	// What is put together for a side. It stays until a load replaces it.
	struct SideHolder
	{
		engine::Ref<engine::SceneObject> m_Character;
		engine::Ref<engine::SceneObject> m_Mask;
		engine::Ref<engine::SceneObject> m_Primary;
		engine::Ref<engine::SceneObject> m_Secondary;
		SceneObjects m_Armors = std::make_shared<SceneObjects::element_type>(); // on the body's bones
		std::string m_ArmorName;                                                // asked for last
		int m_Pose = 0;
	};

	// The item is the name of its id, "Rigby" or "M16". It goes to the character that the side has; a new character
	// takes over the things of the last one, which is destroyed, if it replaces it. A first load draws a new pose.
	engine::Task LoadItem(std::string inItem, ItemType inType, SideFilter inSideFilter, bool inIsFirstLoad,
	                      PlayerDefs::PlayerCharacter inPlayerCharacter,
	                      engine::Ref<engine::SceneObject> inRootTransform, bool inApplySidePosition,
	                      bool inDestroyPreviousCharacter, int inSkinID);

	// What the last `LoadItem` brought; none when there was nothing to load. Of an armour it is the part on the body.
	engine::SceneObject* LastLoadedSceneObject() const { return m_LastLoadedSceneObject.Get(); }
	void SetLastLoadedSceneObject(engine::SceneObject* inObject) { m_LastLoadedSceneObject = inObject; }
	// All armour on the body that got one last.
	const SceneObjects& LastLoadedSceneObjects() const { return m_LastLoadedSceneObjects; }
	void SetLastLoadedSceneObjects(SceneObjects inObjects) { m_LastLoadedSceneObjects = std::move(inObjects); }

	// Somebody loads a whole character.
	bool IsLoading() const { return m_IsLoading; }
	void SetIsLoading(bool inIsLoading) { m_IsLoading = inIsLoading; }
	// The local player's own character is there; others wait for that.
	bool IsPlayerLoaded() const { return m_IsPlayerLoaded; }
	void SetIsPlayerLoaded(bool inIsLoaded) { m_IsPlayerLoaded = inIsLoaded; }

	void RotateToModel(SideFilter inSideFilter);
	void RootsSetActive(bool inIsActive);
	engine::SceneObject* GetRootTransform(SideFilter inSideFilter, engine::SceneObject* inRootTransform) const;
	SideHolder* GetSideHolder(SideFilter inSideFilter);
	static void SetCharacterPosition(SideFilter inSideFilter, engine::SceneObject& outCharacter);
	static int GetPose(int inCategory);
	// Until all pictures of the object have come.
	static engine::Task WaitForResources(engine::Ref<engine::SceneObject> inObject);

	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// How a part is to be put in place.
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
	engine::Ref<SceneRotator> m_SceneRotator;

	SideHolder m_Heister;
	SideHolder m_Cop;
	engine::Ref<engine::SceneObject> m_LoadedGO; // what the running load has made
	bool m_IsFirstLoad = false;
	engine::Ref<engine::SceneObject> m_LastLoadedSceneObject;
	SceneObjects m_LastLoadedSceneObjects = std::make_shared<SceneObjects::element_type>();
	int m_TaskID = 0; // older loads bring nothing
	int m_SkinID = 0;
	bool m_IsLoading = false;
	bool m_IsPlayerLoaded = false;
};
