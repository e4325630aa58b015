#include "game/hud/feed/LogWeaponsHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/weapons/WeaponID.h"

using WeaponDefs::WeaponClass;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<LogWeaponsHUD> LOG_WEAPONS_HUD_REGISTRATION("LogWeaponsHUD");

} // namespace

void LogWeaponsHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Pistol", &LogWeaponsHUD::m_Pistol);
	outType.Field("m_SMG", &LogWeaponsHUD::m_SMG);
	outType.Field("m_Rifle", &LogWeaponsHUD::m_Rifle);
	outType.Field("m_SniperRifle", &LogWeaponsHUD::m_SniperRifle);
	outType.Field("m_Shotgun", &LogWeaponsHUD::m_Shotgun);
	outType.Field("m_Grenade", &LogWeaponsHUD::m_Grenade);
	outType.Field("m_Ability", &LogWeaponsHUD::m_Ability);
}

void LogWeaponsHUD::SetWeaponIcon(WeaponID inWeapon)
{
	++m_TaskID;
	switch (WeaponDefs::GetWeaponClass(inWeapon))
	{
	case WeaponClass::Pistol:
	case WeaponClass::DoublePistols:
		SetIcon(m_Pistol);
		break;
	case WeaponClass::Rifle:
		SetIcon(m_Rifle);
		break;
	case WeaponClass::SMG:
		SetIcon(m_SMG);
		break;
	case WeaponClass::Shotgun:
	case WeaponClass::SmallShotgun:
		SetIcon(m_Shotgun);
		break;
	case WeaponClass::SniperRifle:
		SetIcon(m_SniperRifle);
		break;
	// Runs in a global manager, because the loading goes on while the entry is hidden, and may outlast the scene.
	case WeaponClass::Explosive:
		AssetBundlesManager::Instance().StartTask(SetGrenade(inWeapon, m_TaskID));
		break;
	case WeaponClass::Ability:
		AssetBundlesManager::Instance().StartTask(SetAbility(inWeapon, m_TaskID));
		break;
	default:
		SetNone();
		break;
	}
}

void LogWeaponsHUD::Reset()
{
	++m_TaskID;
	SetNone();
}

void LogWeaponsHUD::SetNone()
{
	SetIcon(nullptr);
}

void LogWeaponsHUD::SetIcon(const engine::Ref<engine::SceneObject>& inIcon)
{
	for (const engine::Ref<engine::SceneObject>& icon : {m_Pistol, m_SMG, m_Rifle, m_SniperRifle, m_Shotgun})
	{
		icon->SetActive(icon == inIcon);
	}
	m_Grenade->Holder().SetActive(false);
	m_Ability->Holder().SetActive(false);
}

engine::Task LogWeaponsHUD::SetGrenade(WeaponID inWeapon, int inTaskID)
{
	const engine::Ref<LogWeaponsHUD> self(this);
	SetNone();
	co_await SpriteLoader::LoadThrowableSprite(m_Grenade, m_RequestHolder, std::string(engine::EnumName(inWeapon)));
	if (self && inTaskID == m_TaskID)
	{
		m_Grenade->Holder().SetActive(true);
	}
}

engine::Task LogWeaponsHUD::SetAbility(WeaponID inWeapon, int inTaskID)
{
	const engine::Ref<LogWeaponsHUD> self(this);
	SetNone();
	co_await SpriteLoader::LoadAbilitySprite(m_Ability, m_RequestHolder, AbilityDefs::GetIconName(inWeapon));
	if (self && inTaskID == m_TaskID)
	{
		m_Ability->Holder().SetActive(true);
	}
}
