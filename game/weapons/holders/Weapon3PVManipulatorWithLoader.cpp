#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/presentation/quality/LODManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/net/NetEntity.h"
#include "game/assets/loading/AssetManager.h"
#include "game/characters/appearance/ArmorLinker.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/characters/models/CharacterAttachments.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/messages/EventDispatcher.h"
#include "game/core/pools/PooledRigidbody.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "game/weapons/holders/ArmoryManager.h"
#include "game/weapons/thirdperson/ShooterComponent3PV.h"

using Utilities::EventDispatcher;
using WeaponDefs::WeaponID;

namespace Fetchwell::AssetLoading::AssetLoaders
{

namespace
{

const engine::Registration<Weapon3PVManipulatorWithLoader> LOADING_MANIPULATOR("Weapon3PVManipulatorWithLoader");

using Priority = AssetManager::Priority;
using AssetType = AssetManager::AssetType;

// Logs an error if the asset doesn't exist; the other pieces are still loaded.
void Request(AssetType inList, const std::string& inName, LODDefs::LOD inQuality, Priority inPriority,
             AssetManager::OnLoadingFinished<engine::Template> inOnLoaded)
{
	try
	{
		AssetManager::GetAssetFromResource<engine::Template>(inList, inName, inQuality, inPriority,
		                                                     std::move(inOnLoaded));
	}
	catch (const std::exception& error)
	{
		engine::Log::Error(error.what());
	}
}

} // namespace

void Weapon3PVManipulatorWithLoader::Describe(engine::TypeDescription& outType)
{
	Weapon3PVManipulator::Describe(outType);
	outType.Field("m_MainWeaponToUse", &Weapon3PVManipulatorWithLoader::m_MainWeaponToUse);
	outType.Field("m_SecondaryWeaponToUse", &Weapon3PVManipulatorWithLoader::m_SecondaryWeaponToUse);
	outType.Field("m_MeleeWeaponToLoad", &Weapon3PVManipulatorWithLoader::m_MeleeWeaponToLoad);
	outType.Field("m_ThrowableWeapon", &Weapon3PVManipulatorWithLoader::m_ThrowableWeapon);
	outType.Field("m_SpecialWeaponToUse", &Weapon3PVManipulatorWithLoader::m_SpecialWeaponToUse);
	outType.Field("m_Mask", &Weapon3PVManipulatorWithLoader::m_Mask);
	outType.Field("m_Armor", &Weapon3PVManipulatorWithLoader::m_Armor);
	outType.Field("m_Character", &Weapon3PVManipulatorWithLoader::m_Character);
	outType.Field("m_SkinIDs", &Weapon3PVManipulatorWithLoader::m_SkinIDs);
}

void Weapon3PVManipulatorWithLoader::HandleCreated()
{
	Weapon3PVManipulator::HandleCreated();
	LoadGrenade();
	LoadMask();
	LoadArmor();
}

void Weapon3PVManipulatorWithLoader::LoadGrenade()
{
	if (m_MeleeWeaponToLoad != WeaponID::Error)
	{
		Request(AssetType::Weapons, "3PV_" + std::string(engine::EnumName(m_MeleeWeaponToLoad)) + "Enemy",
		        LODManager::CurrentModelLOD(), Priority::Low,
		        {this, &Weapon3PVManipulatorWithLoader::HandleGrenadeLoaded});
	}
}

void Weapon3PVManipulatorWithLoader::HandleGrenadeLoaded(TemplateHandle inTemplate)
{
	// The grenade stays with its owner until it is thrown.
	m_CurrentGrenadeGO = inTemplate != nullptr ? inTemplate->Instantiate(m_LeftHand.Get()) : nullptr;
	if (!m_CurrentGrenadeGO)
	{
		return;
	}
	m_CurrentGrenadeBullet = m_CurrentGrenadeGO->GetComponent<GrenadeBullet>();
	if (m_CurrentGrenadeBullet)
	{
		m_CurrentGrenadeBullet->SetOwnerBrain(m_Brain);
		m_CurrentGrenadeBullet->SetHandleCollisionWhileEnabled(false);
	}
}

void Weapon3PVManipulatorWithLoader::LoadMask()
{
	if (CharacterAttachments::HasModel(m_Mask))
	{
		Request(AssetType::Characters, CharacterAttachments::MaskAsset(m_Mask), LODDefs::LOD::High, Priority::Low,
		        {this, &Weapon3PVManipulatorWithLoader::HandleMaskLoaded});
	}
}

void Weapon3PVManipulatorWithLoader::HandleMaskLoaded(TemplateHandle inTemplate)
{
	engine::SceneObject* mask =
	    IsEnabled()
	        ? CharacterAttachments::PutMask(inTemplate, Holder(), PlayerDefs::GetIsMaleForCharacter(m_Character))
	        : nullptr;
	if (mask != nullptr)
	{
		EventDispatcher::DispatchEvents(OnMaskLoaded, *mask);
		EventDispatcher::DispatchEvents(OnModelLoaded, *mask);
	}
}

void Weapon3PVManipulatorWithLoader::LoadArmor()
{
	if (CharacterAttachments::HasModel(m_Armor))
	{
		Request(AssetType::Weapons, CharacterAttachments::ArmorAsset(m_Armor, m_Character), LODDefs::LOD::High,
		        Priority::OthersThings, {this, &Weapon3PVManipulatorWithLoader::HandleArmorLoaded});
	}
}

void Weapon3PVManipulatorWithLoader::HandleArmorLoaded(TemplateHandle inTemplate)
{
	const int skin = m_SkinIDs[static_cast<std::size_t>(ClassBuild::LevelIndices::Armor)];
	if (IsEnabled() && CharacterAttachments::PutArmor(
	                       inTemplate, Holder().GetComponentInChildren<SkinnedMeshPointer>(true), Holder(), skin))
	{
		EventDispatcher::DispatchEvents(OnModelLoaded, Holder());
	}
}

void Weapon3PVManipulatorWithLoader::HandleEnabled()
{
	Weapon3PVManipulator::HandleEnabled();
	StartTask(GetWeaponDelayed(++m_LoadRequestID));
}

void Weapon3PVManipulatorWithLoader::HandleDisabled()
{
	Weapon3PVManipulator::HandleDisabled();
	++m_LoadRequestID;
	ArmoryManager::ReturnWeapon(m_Primary.Weapon.Get());
	ArmoryManager::ReturnWeapon(m_Secondary.Weapon.Get());
	m_Primary = {};
	m_Secondary = {};
}

engine::Task Weapon3PVManipulatorWithLoader::GetWeaponDelayed(int inRequestID)
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	if (inRequestID != m_LoadRequestID)
	{
		co_return;
	}
	const auto fetch = [this, inRequestID](WeaponID inWeapon, const Slot& inSlot, auto inHandler) {
		if (inWeapon != WeaponID::Hands && !inSlot.Weapon)
		{
			ArmoryManager::GetWeapon(inWeapon,
			                         [this, self = engine::Ref(this), inRequestID, inHandler](PooledRigidbody* inCopy) {
				                         if (self)
				                         {
					                         (this->*inHandler)(inCopy, inRequestID);
				                         }
				                         else
				                         {
					                         ArmoryManager::ReturnWeapon(inCopy);
				                         }
			                         });
		}
	};
	fetch(m_MainWeaponToUse, m_Primary, &Weapon3PVManipulatorWithLoader::HandlePrimaryWeapon);
	fetch(m_SecondaryWeaponToUse, m_Secondary, &Weapon3PVManipulatorWithLoader::HandleSecondaryWeapon);
}

engine::Task Weapon3PVManipulatorWithLoader::GetSpecialWeaponDelayed(int inRequestID)
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	if (inRequestID == m_SpecialLoadRequestID && m_SpecialWeaponToUse != WeaponID::Hands && !m_Special.Weapon)
	{
		ArmoryManager::GetWeapon(m_SpecialWeaponToUse,
		                         [this, self = engine::Ref(this), inRequestID](PooledRigidbody* inCopy) {
			                         if (self)
			                         {
				                         HandleSpecialWeapon(inCopy, inRequestID);
			                         }
			                         else
			                         {
				                         ArmoryManager::ReturnWeapon(inCopy);
			                         }
		                         });
	}
}

bool Weapon3PVManipulatorWithLoader::TakeWeapon(PooledRigidbody* inWeapon, Slot& outSlot, bool inIsWanted,
                                                const std::string& inKind)
{
	if (!IsEnabled() || !inIsWanted)
	{
		engine::Log::Error("Failed to load " + inKind + " weapon!");
		ArmoryManager::ReturnWeapon(inWeapon);
		return false;
	}
	SetupWeapon(inWeapon, outSlot);
	if (!outSlot.Weapon)
	{
		engine::Log::Error("Failed to setup " + inKind + " weapon!");
	}
	return static_cast<bool>(outSlot.Weapon);
}

void Weapon3PVManipulatorWithLoader::HandlePrimaryWeapon(PooledRigidbody* inWeapon, int inRequestID)
{
	if (!TakeWeapon(inWeapon, m_Primary, inRequestID == m_LoadRequestID, "Primary"))
	{
		return;
	}
	EquipSkin::SetSkinMaterial(&inWeapon->Holder(),
	                           m_SkinIDs[static_cast<std::size_t>(ClassBuild::LevelIndices::Primary)]);
	SelectWeapon(m_Primary, m_MainWeaponToUse);
	EventDispatcher::DispatchEvents(OnWeaponLoaded, inWeapon->Holder(), m_MainWeaponToUse);
	EventDispatcher::DispatchEvents(OnModelLoaded, inWeapon->Holder());
}

void Weapon3PVManipulatorWithLoader::HandleSecondaryWeapon(PooledRigidbody* inWeapon, int inRequestID)
{
	TakeWeapon(inWeapon, m_Secondary, inRequestID == m_LoadRequestID, "Secondary");
}

void Weapon3PVManipulatorWithLoader::HandleSpecialWeapon(PooledRigidbody* inWeapon, int inRequestID)
{
	TakeWeapon(inWeapon, m_Special, inRequestID == m_SpecialLoadRequestID, "Special");
}

void Weapon3PVManipulatorWithLoader::SetWeaponToUse(WeaponID inWeapon)
{
	m_WeaponToUse = inWeapon == WeaponID::Error ? m_MainWeaponToUse : inWeapon;
	SetAnimatorWeapon(m_WeaponToUse);
}

bool Weapon3PVManipulatorWithLoader::SwitchToPrimaryWeapon()
{
	return m_Primary.Shooter && SwitchTo(m_Primary, m_MainWeaponToUse);
}

void Weapon3PVManipulatorWithLoader::ForceLoadWeapons()
{
	if (!SwitchToPrimaryWeapon())
	{
		StartTask(GetWeaponDelayed(++m_LoadRequestID));
	}
}

void Weapon3PVManipulatorWithLoader::ForceLoadSpecialWeapons()
{
	if (!SwitchToSpecialWeapon())
	{
		StartTask(GetSpecialWeaponDelayed(++m_SpecialLoadRequestID));
	}
}

void Weapon3PVManipulatorWithLoader::LoadWeapons(const std::vector<WeaponDataHolder>& inWeapons,
                                                 const OnWeaponModelLoaded& inOnWeaponLoaded,
                                                 engine::SceneObject& inModel)
{
	for (const WeaponDataHolder& data : inWeapons)
	{
		const WeaponID id = data.m_ID;
		if (id == WeaponID::Error)
		{
			continue;
		}
		engine::Log::Information("weaponDataHolder: ID: " + std::string(engine::EnumName(id)));
		const auto onLoaded = [this, self = engine::Ref(this), id, inOnWeaponLoaded,
		                       model = engine::Ref(inModel)](TemplateHandle inTemplate) {
			engine::SceneObject* weapon = self && IsEnabled() && model
			                                  ? CharacterAttachments::PutWeapon(inTemplate, *model, std::nullopt)
			                                  : nullptr;
			if (weapon != nullptr)
			{
				inOnWeaponLoaded(id, *weapon);
			}
		};
		Request(AssetType::Weapons, CharacterAttachments::WeaponAsset(id), LODDefs::LOD::High, Priority::OthersThings,
		        onLoaded);
	}
}

} // namespace Fetchwell::AssetLoading::AssetLoaders
