#include "game/player/viewmodel/AssetLoader_Weapon.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "game/assets/loading/AssetManager.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>
#include <utility>

using engine::SceneObject;
using WeaponDefs::WeaponID;
using Slot = WeaponDefs::WeaponSlot;

namespace Fetchwell::AssetLoading::AssetLoaders
{

namespace
{

const engine::Registration<AssetLoader_Weapon> WEAPON_LOADER_REGISTRATION("AssetLoader_Weapon");

constexpr const char* CAMERA_RIG = "FPV_Camera";
constexpr const char* CAMERA_PLACEMENT = "Camera_Holder";
constexpr const char* WEAPONS_PLACEMENT = "Weapons_Holder";
constexpr int NO_SKIN = -1;

constexpr Slot SLOTS_TO_LOAD[] = {Slot::Small, Slot::Big, Slot::Melee, Slot::Explosive};
constexpr WeaponID POLICE_GESTURES[] = {WeaponID::CopsWin, WeaponID::CopsLose, WeaponID::BulldozerWin,
                                        WeaponID::BulldozerLose};
constexpr WeaponID HEISTER_GESTURES[] = {WeaponID::HeistersWin, WeaponID::HeistersLose};

std::string WeaponName(WeaponID inWeapon)
{
	return std::string(engine::EnumName(inWeapon));
}

SceneObject* FindHolder(SceneObject& inRig, const char* inName, const char* inProblem)
{
	SceneObject* holder = Extensions::GetSceneObjectInChildren(inRig, inName, false, true);
	if (holder == nullptr)
	{
		engine::Log::Error(inProblem);
	}
	return holder;
}

} // namespace

void AssetLoader_Weapon::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Weapons", &AssetLoader_Weapon::m_Weapons);
	outType.Field("m_ForceSelectedWeapons", &AssetLoader_Weapon::m_ForceSelectedWeapons);
	outType.Field("m_SelectedWeaponOnStart", &AssetLoader_Weapon::m_SelectedWeaponOnStart);
}

// --- Creation and destruction ---

void AssetLoader_Weapon::HandleCreated()
{
	m_PlayerData = GetComponentInParents<::PlayerData>();
	m_PlayerGameData = GetComponentInParents<::PlayerGameData>();
	m_WeaponSelector = GetComponent<WeaponSelector>();
}

void AssetLoader_Weapon::HandleEnabled()
{
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	m_IsEnabledInRound = mode == nullptr || mode->IsRound();
	StartTask(LoadWaiter());
}

void AssetLoader_Weapon::HandleDisabled()
{
	if (m_WeaponSelector)
	{
		m_WeaponSelector->PurgeAllWeapons();
	}
	m_ToLoadList.clear();
	m_LoadedList.clear();
	++m_DisableCount;
}

engine::Task AssetLoader_Weapon::LoadWaiter()
{
	while (NetworkingUtilities::IsMultiplayerRunning() && !(m_PlayerData && m_PlayerData->DataLoaded()))
	{
		co_await engine::NextFrame();
	}
	co_await CreateAssetManagerRequests();
}

engine::Task AssetLoader_Weapon::CreateAssetManagerRequests()
{
	if (!m_WeaponsHolder)
	{
		RequestCamera();
	}
	while (!m_WeaponsHolder)
	{
		co_await engine::NextFrame();
	}
	if (!m_HandsAnimator)
	{
		RequestHands();
	}
	while (!m_HandsAnimator)
	{
		co_await engine::NextFrame();
	}
	// The server fires its players' authoritative shots with its own copies.
	if (!NetworkingUtilities::IsController(*this) && !NetworkingUtilities::IsServer())
	{
		co_return;
	}
	if (!m_ToLoadList.empty())
	{
		engine::Log::Error("Failed to load new weapons - loading is in progress!");
		co_return;
	}
	if (m_ForceSelectedWeapons || !LoadWeaponsFromInventory())
	{
		for (const WeaponID weapon : m_Weapons)
		{
			ForceLoadWeapon(weapon, 0);
		}
	}
	ForceLoadSpecial();
	if (m_ToLoadList.empty())
	{
		engine::Log::Error("FATAL ERROR! NO WEAPONS!!!");
		OnAllWeaponsLoaded();
	}
}

// --- Requests ---

template <class Take>
auto AssetLoader_Weapon::IfStillCurrent(Take inTake)
{
	return [self = engine::Ref<AssetLoader_Weapon>(*this), life = m_DisableCount,
	        take = std::move(inTake)](const LoadedTemplate& inTemplate) {
		if (self && (life == self->m_DisableCount || !self->IsRunning()))
		{
			take(*self, inTemplate);
		}
	};
}

void AssetLoader_Weapon::RequestCamera()
{
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Weapons, CAMERA_RIG, LODDefs::LOD::Low, AssetManager::Priority::Urgent,
	    IfStillCurrent([](AssetLoader_Weapon& outSelf, const LoadedTemplate& inTemplate) {
		    outSelf.OnLoadingCameraFinished(inTemplate);
	    }));
}

void AssetLoader_Weapon::RequestHands()
{
	const PlayerDefs::PlayerCharacter character = m_PlayerData->CurrentCharacter();
	const bool isKnown = character != PlayerDefs::PlayerCharacter::Unknown;
	const std::string hands = HandsDefs::GetHandsForCharacter(isKnown ? character : PlayerDefs::PlayerCharacter::Marlow,
	                                                          m_PlayerData->CurrentClothing());
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Weapons, HandsDefs::FPV_HANDS_NAME_PREFIX + hands, LODDefs::LOD::Low,
	    AssetManager::Priority::High, IfStillCurrent([](AssetLoader_Weapon& outSelf, const LoadedTemplate& inTemplate) {
		    outSelf.OnLoadingHandsFinished(inTemplate);
	    }));
}

bool AssetLoader_Weapon::LoadWeaponsFromInventory()
{
	bool hasAny = false;
	for (const Slot slot : SLOTS_TO_LOAD)
	{
		const WeaponSlot* place = m_PlayerData->CharacterInventory()->GetWeaponSlot(slot);
		const std::shared_ptr<WeaponItem> item = place != nullptr ? place->Weapon() : nullptr;
		hasAny |= item != nullptr && LoadGun(item->WeaponID, item->SkinID());
	}
	return hasAny;
}

void AssetLoader_Weapon::ForceLoadSpecial()
{
	ForceLoadWeapon(WeaponID::Mask, NO_SKIN);
	const auto loadAll = [this](const auto& inGestures) {
		for (const WeaponID gesture : inGestures)
		{
			ForceLoadWeapon(gesture, NO_SKIN);
		}
	};
	if (m_PlayerGameData && m_PlayerGameData->MultiplayerSide() == MultiplayerDefs::Side::SideBlue)
	{
		loadAll(POLICE_GESTURES);
	}
	else
	{
		loadAll(HEISTER_GESTURES);
	}
}

void AssetLoader_Weapon::ForceLoadWeapon(WeaponID inWeapon, int inSkinID)
{
	if (!IsRequested(inWeapon))
	{
		const std::shared_ptr<WeaponItem> item = HandleWeaponInInventory(inWeapon, 1);
		item->SetAmmoCount(item->MagazineCapacity);
		LoadGun(inWeapon, inSkinID);
	}
}

std::shared_ptr<WeaponItem> AssetLoader_Weapon::HandleWeaponInInventory(WeaponID inWeapon, int inItemLevel)
{
	CharacterInventory& inventory = *m_PlayerData->CharacterInventory();
	std::shared_ptr<WeaponItem> item = inventory.GetWeapon(inWeapon, true);
	if (item == nullptr)
	{
		item = ItemFactory::Weapons::CreateWeapon(inWeapon, inItemLevel, "", 0);
		inventory.AddWeapon(item, true);
	}
	inventory.ReplaceWeapon(item);
	return item;
}

bool AssetLoader_Weapon::IsRequested(WeaponID inWeapon) const
{
	return std::find(m_ToLoadList.begin(), m_ToLoadList.end(), inWeapon) != m_ToLoadList.end();
}

std::string AssetLoader_Weapon::HolderName(WeaponID inWeapon) const
{
	if (inWeapon != WeaponID::Mask)
	{
		return WeaponDefs::FPV_WEAPON_PREFIX + WeaponName(inWeapon);
	}
	const MaskDefs::MaskID mask = m_PlayerData->CurrentMask();
	return MaskDefs::FPV_MASK_PREFIX +
	       std::string(engine::EnumName(mask != MaskDefs::MaskID::Error ? mask : MaskDefs::MaskID::None));
}

bool AssetLoader_Weapon::LoadGun(WeaponID inWeapon, int inSkinID)
{
	if (IsRequested(inWeapon))
	{
		return true;
	}
	m_ToLoadList.push_back(inWeapon);
	try
	{
		AssetManager::GetAssetFromResource<engine::Template>(
		    inWeapon == WeaponID::Mask ? AssetManager::AssetType::Characters : AssetManager::AssetType::Weapons,
		    HolderName(inWeapon), LODDefs::LOD::Low, AssetManager::Priority::Weapons,
		    IfStillCurrent([inSkinID](AssetLoader_Weapon& outSelf, const LoadedTemplate& inTemplate) {
			    outSelf.OnWeaponLoadingFinished(inTemplate, inSkinID);
		    }));
		return true;
	}
	catch (const std::exception& error)
	{
		engine::Log::Error("Loading [" + WeaponName(inWeapon) + "] failed\n" + error.what());
		std::erase(m_ToLoadList, inWeapon);
		return false;
	}
}

// --- Results ---

bool AssetLoader_Weapon::IsReadyFor(const engine::Template* inTemplate, const char* inProblem) const
{
	if (m_IsDestroyed)
	{
		engine::Log::Warning("OnLoadingHandsFinished on Destroyed Object: " + Holder().Name());
		return false;
	}
	if (inTemplate == nullptr)
	{
		engine::Log::Error(inProblem);
		return false;
	}
	return IsRunning();
}

void AssetLoader_Weapon::OnLoadingCameraFinished(LoadedTemplate inTemplate)
{
	if (!IsReadyFor(inTemplate.get(), "Invalid Weapon SceneObject! - null"))
	{
		return;
	}
	SceneObject* rig = inTemplate->Instantiate(&Holder());
	if (rig == nullptr)
	{
		engine::Log::Error("Failed to Load FPV Camera");
		return;
	}
	Extensions::LinkAndResetTransform(*rig, &Holder());
	rig->SetActive(true);
	m_FPVCameraHolder = FindHolder(*rig, CAMERA_PLACEMENT, "CameraHolder is NULL!");
	m_WeaponsHolder = FindHolder(*rig, WEAPONS_PLACEMENT, "WeaponsHolder is NULL!");
	if (m_FPVCameraHolder && m_WeaponsHolder)
	{
		OnCameraLoaded(*m_FPVCameraHolder, *m_WeaponsHolder);
	}
}

SceneObject* AssetLoader_Weapon::OnLoadingHandsFinished(LoadedTemplate inTemplate)
{
	if (!IsReadyFor(inTemplate.get(), "Failed to Load FPV Hands"))
	{
		return nullptr;
	}
	SceneObject* hands = inTemplate->Instantiate(m_WeaponsHolder.Get());
	if (hands == nullptr)
	{
		engine::Log::Error("Failed to Load FPV Hands");
		return nullptr;
	}
	Extensions::LinkAndResetTransform(*hands, m_WeaponsHolder.Get());
	if (!m_HandsAnimator)
	{
		m_WeaponSelector->SetOriginalHands(*hands);
		m_WeaponSelector->SwitchHands(nullptr);
		m_HandsAnimator = hands->GetComponentInChildren<engine::Animator>(true);
	}
	return hands;
}

SceneObject* AssetLoader_Weapon::OnWeaponLoadingFinished(LoadedTemplate inTemplate, int inSkinID)
{
	if (!IsReadyFor(inTemplate.get(), "Invalid Weapon SceneObject! - null"))
	{
		if (!m_IsDestroyed && inTemplate != nullptr)
		{
			engine::Log::Warning("Onloading finished in disabled loader!");
		}
		return nullptr;
	}
	SceneObject* weapon = inTemplate->Instantiate(m_WeaponsHolder.Get());
	if (weapon == nullptr)
	{
		engine::Log::Error("Failed to Load Weapon");
		return nullptr;
	}
	weapon->SetName(inTemplate->Name());
	if (inSkinID >= 0)
	{
		EquipSkin::SetSkinMaterial(weapon, inSkinID);
	}
	Extensions::LinkAndResetTransform(*weapon, m_WeaponsHolder.Get());
	auto* controller = weapon->GetComponentInChildren<WeaponController>(true);
	if (controller == nullptr)
	{
		engine::Log::Error("Failed to Load Weapon");
		weapon->Destroy();
		return nullptr;
	}
	if (controller->m_WeaponID == WeaponID::Mask)
	{
		// A mask is only shown for a moment, which is too short for its own object to load its textures.
		for (ResourceLoader_Texture* loader : weapon->GetComponentsInChildren<ResourceLoader_Texture>(true))
		{
			loader->StartResourceLoading(*this);
		}
	}
	// Activated once so that its components find each other; the selector activates it later.
	weapon->SetActive(true);
	weapon->SetActive(false);
	// Connects the hands only after the deactivation. Otherwise the weapon would take them away from the one that they
	// hold.
	if (auto* animator = controller->GetComponent<WeaponAnimatorBase>())
	{
		animator->SetHandsAnimator(m_HandsAnimator.Get(), WeaponAnimatorBase::HandAnimatorType::Regular);
	}
	RegisterWeaponToSelector(*weapon, *controller);
	m_LoadedList.push_back(controller->m_WeaponID);
	if (m_LoadedList.size() == m_ToLoadList.size())
	{
		HandleAllPlaced();
	}
	return weapon;
}

void AssetLoader_Weapon::RegisterWeaponToSelector(SceneObject& inWeapon, WeaponController& inController)
{
	if (!m_FPVCameraHolder)
	{
		engine::Log::Error("Fatal error - Camera holder not found! [" + WeaponName(inController.m_WeaponID) + "]");
		return;
	}
	m_WeaponSelector->AddWeapon(inWeapon, &inController, *m_FPVCameraHolder);
}

// Whether the player rejoins in the middle of a round; resets the flag. Such players skip putting on the mask, because
// they are already under fire. The server must skip it as well, or it would reject their shots. So the time at which
// the weapons are loaded must not matter: the server has most of them already.
bool AssetLoader_Weapon::IsReturningIntoRound() const
{
	ClientHolder* const client = m_PlayerData ? ClientManager::GetClient(&m_PlayerData->Holder()) : nullptr;
	bool& isReturning = client != nullptr ? client->m_Rejoined : NextGameHandler::IsRejoinedMatch;
	return std::exchange(isReturning, false) && m_IsEnabledInRound;
}

void AssetLoader_Weapon::HandleAllPlaced()
{
	const auto isPlaced = [this](WeaponID inWeapon) {
		return std::find(m_LoadedList.begin(), m_LoadedList.end(), inWeapon) != m_LoadedList.end();
	};
	if (m_SelectedWeaponOnStart != WeaponID::Error && isPlaced(m_SelectedWeaponOnStart))
	{
		m_WeaponSelector->SelectWeapon(m_SelectedWeaponOnStart, false);
	}
	else if (!isPlaced(WeaponID::Mask) || IsReturningIntoRound())
	{
		m_WeaponSelector->SelectWeaponByCategory(Slot::Big, false);
	}
	else if (!GameDefs::GameMode::IsTutorial())
	{
		m_WeaponSelector->DoMaskAction();
	}
	OnAllWeaponsLoaded();
}

// --- For abilities ---

void AssetLoader_Weapon::LoadWeaponWithCallback(WeaponID inWeapon, WeaponCallback inCallback, int inItemLevel)
{
	if (!IsRequested(inWeapon))
	{
		StartTask(LoadWeaponWithCallbackTask(inWeapon, std::move(inCallback), inItemLevel));
	}
}

engine::Task AssetLoader_Weapon::LoadWeaponWithCallbackTask(WeaponID inWeapon, WeaponCallback inCallback,
                                                            int inItemLevel)
{
	while (NetworkingUtilities::IsMultiplayerRunning() && !(m_PlayerData && m_PlayerData->DataLoaded()))
	{
		co_await engine::NextFrame();
	}
	while (!m_WeaponsHolder || !m_HandsAnimator || m_ToLoadList.empty())
	{
		co_await engine::NextFrame();
	}
	m_ToLoadList.push_back(inWeapon);
	const std::shared_ptr<WeaponItem> item = HandleWeaponInInventory(inWeapon, inItemLevel);
	item->SetAmmoCount(item->MagazineCapacity);
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Weapons, WeaponDefs::FPV_WEAPON_PREFIX + WeaponName(inWeapon), LODDefs::LOD::Low,
	    AssetManager::Priority::Weapons,
	    IfStillCurrent(
	        [item, call = std::move(inCallback)](AssetLoader_Weapon& outSelf, const LoadedTemplate& inTemplate) {
		        outSelf.OnWeaponLoadingFinished(inTemplate, 0);
		        call(*item);
	        }));
}

void AssetLoader_Weapon::LoadHandsWithCallback(const std::string& inName, HandsCallback inCallback)
{
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Weapons, inName, LODDefs::LOD::Low, AssetManager::Priority::Low,
	    [self = engine::Ref<AssetLoader_Weapon>(*this), call = std::move(inCallback)](
	        const LoadedTemplate& inTemplate) { call(self ? self->OnLoadingHandsFinished(inTemplate) : nullptr); });
}

} // namespace Fetchwell::AssetLoading::AssetLoaders
