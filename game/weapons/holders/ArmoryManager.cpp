#include "game/weapons/holders/ArmoryManager.h"
#include "game/presentation/quality/LODManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/assets/loading/AssetManager.h"
#include "game/characters/models/CharacterAttachments.h"
#include "game/core/pools/PooledRigidbody.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/weapons/holders/IWeaponPreloadSource.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

#include <algorithm>
#include <stdexcept>

using WeaponDefs::WeaponID;

namespace Fetchwell::AssetLoading
{

namespace
{

const engine::Registration<ArmoryManager> ARMORY_MANAGER("ArmoryManager");

// `Error` and `Hands` aren't weapons.
bool IsWeapon(WeaponID inWeapon)
{
	return inWeapon > WeaponID::Hands;
}

std::string WeaponName(WeaponID inWeapon)
{
	return std::string(engine::EnumName(inWeapon));
}

// Returns the maximum number of each weapon that a single fight can need.
std::map<WeaponID, int> CountWeapons(const engine::Component& inManager)
{
	std::map<WeaponID, int> most;
	for (const IWeaponPreloadSource* source : inManager.Holder().GetComponentsInChildren<IWeaponPreloadSource>(true))
	{
		for (const std::vector<WeaponID>& fight : source->WeaponsToPreload())
		{
			for (const WeaponID weapon : fight)
			{
				const auto count = static_cast<int>(std::count(fight.begin(), fight.end(), weapon));
				most[weapon] = std::max(most[weapon], count);
			}
		}
	}
	return most;
}

} // namespace

void ArmoryManager::HandleCreated()
{
	m_THIS = this;
	m_IsDestroyed = false;
}

void ArmoryManager::HandleDestroyed()
{
	m_THIS = nullptr;
	ClearPools();
	m_IsDestroyed = true;
}

void ArmoryManager::SetSpawningManager(const engine::Component* inManager)
{
	if (m_THIS)
	{
		m_THIS->SetupPools(inManager);
	}
	else if (!m_IsDestroyed)
	{
		engine::Log::Error("Armory not ready yet!");
	}
}

void ArmoryManager::ClearPools()
{
	for (const auto& [weapon, pool] : m_WeaponPools)
	{
		pool->DestroyPool();
	}
	m_WeaponPools.clear();
}

void ArmoryManager::SetupPools(const engine::Component* inManager)
{
	ClearPools();
	if (inManager == nullptr)
	{
		return;
	}
	m_LoadRequests = 0;
	for (const auto& [weapon, count] : CountWeapons(*inManager))
	{
		if (IsWeapon(weapon))
		{
			CreateLoadRequest(weapon, count);
		}
	}
}

bool ArmoryManager::CreateLoadRequest(WeaponID inWeapon, int inCount)
{
	if (!IsWeapon(inWeapon))
	{
		engine::Log::Error("Invalid Weapon Load Request! " + WeaponName(inWeapon));
		return false;
	}
	try
	{
		const auto onLoaded = [this, self = engine::Ref(this), inWeapon,
		                       inCount](std::shared_ptr<engine::Template> inAsset) {
			if (self)
			{
				HandleAssetLoaded(inAsset, inWeapon, inCount);
			}
		};
		AssetManager::GetAssetFromResource<engine::Template>(
		    AssetManager::AssetType::Weapons, CharacterAttachments::WeaponAsset(inWeapon),
		    LODManager::CurrentModelLOD(), AssetManager::Priority::Low, onLoaded);
		++m_LoadRequests;
		return true;
	}
	catch (const std::exception& error)
	{
		engine::Log::Error(error.what());
		return false;
	}
}

void ArmoryManager::HandleAssetLoaded(const std::shared_ptr<engine::Template>& inAsset, WeaponID inWeapon, int inCount)
{
	// The pools may have been set up again in the meantime, which has reset the counter.
	m_LoadRequests = std::max(m_LoadRequests - 1, 0);
	if (inAsset == nullptr)
	{
		engine::Log::Error("Failed to load: " + WeaponName(inWeapon) + "|" + std::to_string(inCount));
		return;
	}
	std::shared_ptr<WeaponPool>& pool = m_WeaponPools[inWeapon];
	if (pool != nullptr)
	{
		pool->DestroyPool();
	}
	// Each pool needs its own container, because it destroys the container with itself.
	engine::SceneObject& container = engine::SceneObject::Create("Pool_" + WeaponName(inWeapon), &Holder());
	pool = WeaponPool::CreatePool(inCount, {*inAsset}, &container, this,
	                              [](PooledRigidbody& inCopy) { inCopy.Holder().SetActive(true); });
}

PooledRigidbody* ArmoryManager::AcquireWeapon(WeaponID inWeapon)
{
	const auto pool = m_WeaponPools.find(inWeapon);
	return pool != m_WeaponPools.end() ? pool->second->Acquire() : nullptr;
}

void ArmoryManager::GetWeapon(WeaponID inWeapon, OnWeapon inCallback)
{
	if (!inCallback)
	{
		throw std::invalid_argument("callback is null! inCallback");
	}
	if (m_THIS)
	{
		m_THIS->StartTask(m_THIS->GetWeaponInternal(inWeapon, std::move(inCallback)));
	}
	else
	{
		inCallback(nullptr);
	}
}

engine::Task ArmoryManager::GetWeaponInternal(WeaponID inWeapon, OnWeapon inCallback)
{
	bool hasAsked = false;
	while (!m_WeaponPools.contains(inWeapon))
	{
		// Waits for all other loads first, because one of them may be for this weapon.
		if (!IsLoading())
		{
			if (hasAsked || !CreateLoadRequest(inWeapon, 1))
			{
				break;
			}
			hasAsked = true;
		}
		co_await engine::NextFrame();
	}
	PooledRigidbody* weapon = AcquireWeapon(inWeapon);
	try
	{
		inCallback(weapon);
	}
	catch (const std::exception&)
	{
		ReturnWeapon(weapon);
	}
}

void ArmoryManager::ReturnWeapon(PooledRigidbody* inWeapon)
{
	if (m_THIS && inWeapon != nullptr)
	{
		m_THIS->HandleReturnedWeapon(*inWeapon);
	}
}

void ArmoryManager::HandleReturnedWeapon(PooledRigidbody& inWeapon)
{
	const auto* shooter = inWeapon.GetComponent<ShooterBase3PV>();
	const auto pool = shooter != nullptr ? m_WeaponPools.find(shooter->WeaponID()) : m_WeaponPools.end();
	if (!inWeapon.IsActivated() && pool != m_WeaponPools.end())
	{
		pool->second->Release(inWeapon);
		inWeapon.Holder().SetActive(false);
	}
	inWeapon.Deactivate(true);
	Extensions::LinkAndResetTransform(inWeapon.Holder(), &Holder());
}

void ArmoryManager::GetAmmo(WeaponID inWeapon, OnAmmo inCallback)
{
	if (!inCallback)
	{
		throw std::invalid_argument("callback is null! inCallback");
	}
	if (!m_THIS)
	{
		inCallback(nullptr);
		return;
	}
	constexpr const char* AMMO_PREFIX = "Ammo_";
	std::string name = AMMO_PREFIX + WeaponName(inWeapon);
	if (!AssetManager::IsResourceAvailable(AssetManager::AssetType::Weapons, name))
	{
		engine::Log::Error("Failed to load ammo for " + WeaponName(inWeapon) + "! Loading default.");
		name = AMMO_PREFIX + WeaponName(WeaponID::Drummond60);
	}
	const auto onLoaded = [inCallback](std::shared_ptr<engine::Template> inAsset) {
		inCallback(inAsset != nullptr ? inAsset->Instantiate() : nullptr);
	};
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Weapons, name, LODManager::CurrentModelLOD(), AssetManager::Priority::Low, onLoaded);
}

bool ArmoryManager::IsWeaponLoadable(WeaponID inWeapon)
{
	return AssetManager::IsResourceAvailable(AssetManager::AssetType::Weapons, "3PV_" + WeaponName(inWeapon));
}

} // namespace Fetchwell::AssetLoading
