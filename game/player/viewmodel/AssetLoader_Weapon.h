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

// Loads a player's first-person view model: the camera rig, the hands, a weapon for each slot of the player's build,
// the mask, and the gestures for the end of a round. Only the player's own client has it, and the server for the
// player's shots.
class AssetLoader_Weapon final : public engine::Component
{
public:
	using WeaponCallback = std::function<void(WeaponItem&)>;
	using HandsCallback = std::function<void(engine::SceneObject*)>;

	// Parameters: the holder of the camera and that of the weapons.
	engine::Event<engine::SceneObject&, engine::SceneObject&> OnCameraLoaded;
	// Raised again whenever a weapon that was requested later has been loaded.
	engine::Event<> OnAllWeaponsLoaded;

	// For abilities. A weapon that is loaded or loading already is not loaded again, and the callback is not called.
	void LoadWeaponWithCallback(WeaponDefs::WeaponID inWeapon, WeaponCallback inCallback, int inItemLevel);
	// Passes nullptr to the callback if there are no such hands.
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
	// Wraps the callback of a request, and skips it once this component is destroyed. If it was disabled and enabled
	// again meanwhile, it has sent new requests, and ignores the results of the old ones. While it is disabled, results
	// pass, so that they are logged.
	template <class Take>
	auto IfStillCurrent(Take inTake);
	// Whether the loaded template can be used. Logs a failed request.
	bool IsReadyFor(const engine::Template* inTemplate, const char* inProblem) const;

	// Used instead of the inventory's weapons if m_ForceSelectedWeapons is set, or if the inventory is empty.
	std::vector<WeaponDefs::WeaponID> m_Weapons;
	bool m_ForceSelectedWeapons = false;
	WeaponDefs::WeaponID m_SelectedWeaponOnStart{};

	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	engine::Ref<WeaponSelector> m_WeaponSelector;
	engine::Ref<engine::SceneObject> m_FPVCameraHolder;
	engine::Ref<engine::SceneObject> m_WeaponsHolder;
	engine::Ref<engine::Animator> m_HandsAnimator;
	std::vector<WeaponDefs::WeaponID> m_ToLoadList;
	std::vector<WeaponDefs::WeaponID> m_LoadedList;
	int m_DisableCount = 0; // counts how often it was disabled
	bool m_IsEnabledInRound = false;
	bool m_IsDestroyed = false; // never true when a result arrives
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
