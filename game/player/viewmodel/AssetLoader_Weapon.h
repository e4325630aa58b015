#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <functional>
#include <vector>

namespace engine
{
class Animator;
}

class PlayerData;
class PlayerGameData;
class WeaponController;
class WeaponItem;
class WeaponSelector;

namespace Fetchwell::AssetLoading::AssetLoaders
{

// Puts together what a player sees of himself: the rig of his camera, his hands, and a first-person weapon for each of
// his build, with his mask and the gestures for a round's end. Only he has them, and the server, for his shots.
class AssetLoader_Weapon final : public engine::Component
{
public:
	using WeaponCallback = std::function<void(WeaponItem&)>;
	using HandsCallback = std::function<void(engine::SceneObject*)>;

	// The camera's holder and that of the weapons.
	engine::Event<engine::SceneObject&, engine::SceneObject&> OnCameraLoaded;
	// Again whenever one that was asked for later is there.
	engine::Event<> OnAllWeaponsLoaded;

	// For abilities. A weapon that is there or on its way is not loaded again, and the callback stays silent.
	void LoadWeaponWithCallback(WeaponDefs::WeaponID inWeapon, WeaponCallback inCallback, int inItemLevel);
	// None when there are no such hands.
	void LoadHandsWithCallback(const std::string& inName, HandsCallback inCallback);

	::PlayerData* PlayerData() const { return m_PlayerData.Get(); }
	::PlayerGameData* PlayerGameData() const { return m_PlayerGameData.Get(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override { m_IsDestroyed = true; }

private:
	using LoadedTemplate = std::shared_ptr<engine::Template>;

	engine::Task LoadWaiter();
	engine::Task CreateAssetManagerRequests();
	void RequestCamera();
	void RequestHands();

	bool LoadWeaponsFromInventory();
	void ForceLoadSpecial();
	void ForceLoadWeapon(WeaponDefs::WeaponID inWeapon, int inSkinID);
	bool LoadGun(WeaponDefs::WeaponID inWeapon, int inSkinID);
	std::shared_ptr<WeaponItem> HandleWeaponInInventory(WeaponDefs::WeaponID inWeapon, int inItemLevel);
	engine::Task LoadWeaponWithCallbackTask(WeaponDefs::WeaponID inWeapon, WeaponCallback inCallback, int inItemLevel);
	bool IsRequested(WeaponDefs::WeaponID inWeapon) const;
	std::string HolderName(WeaponDefs::WeaponID inWeapon) const;

	void OnLoadingCameraFinished(LoadedTemplate inTemplate);
	engine::SceneObject* OnLoadingHandsFinished(LoadedTemplate inTemplate);
	engine::SceneObject* OnWeaponLoadingFinished(LoadedTemplate inTemplate, int inSkinID);
	void RegisterWeaponToSelector(engine::SceneObject& inWeapon, WeaponController& inController);
	void HandleAllPlaced();
	bool IsReturningIntoRound() const;
	// For what it asks for. Switched off and on again meanwhile it has asked once more, and takes only that.
	template <class Take>
	auto IfStillCurrent(Take inTake);
	// Logs why when it can take nothing.
	bool IsReadyFor(const engine::Template* inTemplate, const char* inProblem) const;

	// In place of the inventory's when they are forced, or when that is empty.
	std::vector<WeaponDefs::WeaponID> m_Weapons;
	bool m_ForceSelectedWeapons = false;
	WeaponDefs::WeaponID m_SelectedWeaponOnStart = WeaponDefs::WeaponID::Error;

	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	engine::Ref<WeaponSelector> m_WeaponSelector;
	engine::Ref<engine::SceneObject> m_FPVCameraHolder;
	engine::Ref<engine::SceneObject> m_WeaponsHolder;
	engine::Ref<engine::Animator> m_HandsAnimator;
	std::vector<WeaponDefs::WeaponID> m_ToLoadList;
	std::vector<WeaponDefs::WeaponID> m_LoadedList;
	int m_Life = 0; // counts how often it was switched off
	bool m_IsDestroyed = false;
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
