#include "game/menus/loadouts/turntable/MenuModels.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/core/Template.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/menus/loadouts/turntable/ISceneRotator.h"
#include "game/menus/loadouts/turntable/MenuModelParts.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<MenuModels> MENU_MODELS_REGISTRATION("MenuModels");

// Out of view of all cameras.
constexpr float HIDING_HEIGHT = 1000.0f;
constexpr float RELEASE_SECONDS = 5.0f;

int RandomPose()
{
	return engine::Random::Range(2, MenuModels::PosesRandomEdge);
}

void DestroyObject(const Ref<SceneObject>& outObject)
{
	if (outObject)
	{
		outObject->Destroy();
	}
}

} // namespace

const std::string MenuModels::MenuCharacters = MenuModelParts::CHARACTERS;
const std::string MenuModels::MenuWeapons = MenuModelParts::WEAPONS;
const std::string MenuModels::MenuMasks = MenuModelParts::MASKS;
const std::string MenuModels::MenuArmor = MenuModelParts::ARMOURS;

void MenuModels::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CharactersRoot", &MenuModels::m_CharactersRoot);
	outType.Field("m_CharactersRootHeister", &MenuModels::m_CharactersRootHeister);
	outType.Field("m_CharactersRootCop", &MenuModels::m_CharactersRootCop);
	outType.Field("m_SceneRotator", &MenuModels::m_SceneRotator);
}

void MenuModels::HandleDisabled()
{
	++m_TaskID;
	DestroyObject(m_LoadedGO);
}

engine::Task MenuModels::LoadItem(std::string inItem, ItemType inType, SideFilter inSideFilter, bool inIsFirstLoad,
                                  PlayerDefs::PlayerCharacter inPlayerCharacter, Ref<SceneObject> inRootTransform,
                                  bool /*inApplySidePosition*/, bool inDestroyPreviousCharacter, int inSkinID)
{
	m_IsFirstLoad = inIsFirstLoad;
	m_SkinID = inSkinID;
	const Order order{GetSideHolder(inSideFilter), inPlayerCharacter, inDestroyPreviousCharacter};
	if (order.Holder == nullptr)
	{
		engine::Log::Error("Menu model not loaded, neither side is selected: " + inItem);
		co_return;
	}
	switch (inType)
	{
	case ItemType::Character:
		co_await LoadCharacter(inItem, order, GetRootTransform(inSideFilter, inRootTransform.Get()));
		break;
	case ItemType::PrimaryWeapon:
		co_await LoadPrimaryWeapon(inItem, order);
		break;
	case ItemType::SecondaryWeapon:
		co_await LoadSecondaryWeapon(inItem, order);
		break;
	case ItemType::Mask:
		co_await LoadMask(inItem, order);
		break;
	case ItemType::Armor:
		co_await LoadArmor(inItem, order);
		break;
	default:
		break;
	}
	co_await WaitForResources(m_LoadedGO);
	m_LastLoadedSceneObject = m_LoadedGO;
	m_LoadedGO = nullptr;
	StartTask(UnloadUnusedAssets(m_TaskID));
}

engine::Task MenuModels::Load(std::string inFolder, std::string inName)
{
	const int id = ++m_TaskID;
	m_LoadedGO = nullptr;
	const engine::Template model = co_await MenuModelParts::Read(inFolder, inName);
	if (model && id == m_TaskID)
	{
		m_LoadedGO = model.Instantiate();
		m_LoadedGO->SetName(inName);
	}
}

engine::Task MenuModels::LoadCharacter(std::string inItem, Order inOrder, Ref<SceneObject> inParent)
{
	co_await Load(MenuCharacters, PlayerDefs::MENU_CHARACTER_PREFIX + inItem);
	SceneObject* body = m_LoadedGO.Get();
	if (body == nullptr)
	{
		co_return;
	}
	SideHolder& holder = *inOrder.Holder;
	Extensions::LinkAndResetTransform(*body, inParent.Get());
	if (inOrder.DestroysPrevious)
	{
		PositionMask(holder.m_Mask.Get(), body, inOrder.Character);
		PositionItem(holder.m_Primary.Get(), body, MenuModelParts::RIGHT_HAND);
		PositionItem(holder.m_Secondary.Get(), body, MenuModelParts::LEFT_HAND);
	}
	SetAnimPose(holder, body, inOrder);
	const std::string prefix = PlayerDefs::MENU_CHARACTER_PREFIX;
	SetAnimWeapon(holder.m_Primary ? holder.m_Primary->Name().substr(prefix.size()) : "", body);
	if (inOrder.DestroysPrevious)
	{
		DestroyObject(holder.m_Character);
	}
	holder.m_Character = body;
}

void MenuModels::Replace(Ref<SceneObject>& outPlace, SceneObject& inLoaded, const Order& inOrder)
{
	if (inOrder.DestroysPrevious)
	{
		DestroyObject(outPlace);
	}
	outPlace = inLoaded;
	MenuModelParts::ForceSetLODto0(inLoaded);
}

engine::Task MenuModels::LoadPrimaryWeapon(std::string inItem, Order inOrder)
{
	co_await Load(MenuWeapons, WeaponDefs::MENU_WEAPON_PREFIX + inItem);
	SceneObject* weapon = m_LoadedGO.Get();
	if (weapon == nullptr)
	{
		co_return;
	}
	SideHolder& holder = *inOrder.Holder;
	EquipSkin::SetSkinMaterial(weapon, m_SkinID);
	Replace(holder.m_Primary, *weapon, inOrder);
	PositionItem(weapon, holder.m_Character.Get(), MenuModelParts::RIGHT_HAND);
	SetAnimWeapon(inItem, holder.m_Character.Get());
}

engine::Task MenuModels::LoadSecondaryWeapon(std::string inItem, Order inOrder)
{
	co_await Load(MenuWeapons, WeaponDefs::MENU_WEAPON_PREFIX + inItem);
	SceneObject* weapon = m_LoadedGO.Get();
	if (weapon == nullptr)
	{
		co_return;
	}
	SideHolder& holder = *inOrder.Holder;
	Replace(holder.m_Secondary, *weapon, inOrder);
	PositionItem(weapon, holder.m_Character.Get(), MenuModelParts::LEFT_HAND);
}

engine::Task MenuModels::LoadMask(std::string inItem, Order inOrder)
{
	co_await Load(MenuMasks, MaskDefs::MENU_MASK_PREFIX + inItem);
	SceneObject* mask = m_LoadedGO.Get();
	if (mask == nullptr)
	{
		co_return;
	}
	SideHolder& holder = *inOrder.Holder;
	Replace(holder.m_Mask, *mask, inOrder);
	PositionMask(mask, holder.m_Character.Get(), inOrder.Character);
}

engine::Task MenuModels::LoadArmor(std::string inItem, Order inOrder)
{
	if (inItem.empty())
	{
		co_return;
	}
	SideHolder& holder = *inOrder.Holder;
	holder.m_ArmorName = inItem;
	if (MenuModelParts::IsNoArmour(inItem))
	{
		if (inOrder.DestroysPrevious)
		{
			DestroyArmors(holder);
		}
		co_return;
	}
	const bool isPolice = MultiplayerDefs::GetSideFromCharacter(inOrder.Character) == MultiplayerDefs::Side::SideBlue;
	const bool isMale = PlayerDefs::GetIsMaleForCharacter(inOrder.Character);
	co_await Load(MenuArmor, MenuModelParts::ArmourName(inItem, isMale, isPolice));
	SceneObject* armour = m_LoadedGO.Get();
	if (armour == nullptr)
	{
		co_return;
	}
	EquipSkin::SetSkinMaterial(armour, m_SkinID);
	if (!holder.m_Character)
	{
		co_return;
	}
	SceneObject* part = MenuModelParts::AttachArmour(*armour, *holder.m_Character);
	if (part == nullptr)
	{
		co_return;
	}
	if (inOrder.DestroysPrevious)
	{
		DestroyArmors(holder);
	}
	std::erase_if(*holder.m_Armors, [](const Ref<SceneObject>& inArmor) { return !inArmor; });
	holder.m_Armors->emplace_back(part);
	m_LoadedGO = part;
	m_LastLoadedSceneObjects = holder.m_Armors;
}

engine::Task MenuModels::UnloadUnusedAssets(int inTaskID)
{
	co_await engine::Seconds(RELEASE_SECONDS);
	if (m_TaskID == inTaskID)
	{
		engine::Resources::UnloadUnused();
	}
}

void MenuModels::DestroyArmors(SideHolder& outHolder)
{
	for (const Ref<SceneObject>& armor : *outHolder.m_Armors)
	{
		DestroyObject(armor);
	}
	outHolder.m_Armors->clear();
}

// --- Attaching parts ---

void MenuModels::PositionItem(SceneObject* outItem, SceneObject* inBody, const char* inPlace)
{
	if (outItem == nullptr)
	{
		return;
	}
	SceneObject* place = inBody != nullptr ? TransformUtilities::FindDeepChild(*inBody, inPlace) : nullptr;
	if (place == nullptr)
	{
		if (inBody != nullptr)
		{
			engine::Log::Error("inItemPlace not found.");
		}
		outItem->Destroy();
		return;
	}
	Extensions::LinkAndResetTransform(*outItem, place);
	outItem->SetActive(true);
}

void MenuModels::PositionMask(SceneObject* outMask, SceneObject* inBody, PlayerDefs::PlayerCharacter inCharacter)
{
	PositionItem(outMask, inBody, MenuModelParts::HEAD);
	if (outMask != nullptr)
	{
		const bool isMale = PlayerDefs::GetIsMaleForCharacter(inCharacter);
		outMask->SetLocalScale(Vector3::One() * (isMale ? 1.0f : MaskDefs::WOMAN_MASK_SCALE));
	}
}

SceneObject* MenuModels::GetRootTransform(SideFilter inSideFilter, SceneObject* inRootTransform) const
{
	if (inRootTransform != nullptr)
	{
		return inRootTransform;
	}
	switch (inSideFilter)
	{
	case SideFilter::Enforcer:
		return m_CharactersRootCop.Get();
	case SideFilter::Heister:
		return m_CharactersRootHeister.Get();
	default:
		return m_CharactersRoot.Get();
	}
}

MenuModels::SideHolder* MenuModels::GetSideHolder(SideFilter inSideFilter)
{
	switch (inSideFilter)
	{
	case SideFilter::Enforcer:
		return &m_Cop;
	case SideFilter::Heister:
		return &m_Heister;
	default:
		return nullptr;
	}
}

void MenuModels::SetCharacterPosition(SideFilter inSideFilter, SceneObject& outCharacter)
{
	if (inSideFilter == SideFilter::Enforcer)
	{
		outCharacter.SetLocalPosition(outCharacter.LocalPosition() + Vector3(-0.1f, 0.0f, -0.2f));
		outCharacter.SetLocalEuler({0.0f, 180.0f, 0.0f});
	}
	else if (inSideFilter == SideFilter::Heister)
	{
		outCharacter.SetLocalPosition(outCharacter.LocalPosition() + Vector3(0.1f, 0.0f, 0.2f));
	}
}

void MenuModels::RootsSetActive(bool inIsActive)
{
	for (const Ref<SceneObject>& root : {m_CharactersRootHeister, m_CharactersRootCop})
	{
		if (root)
		{
			root->SetActive(inIsActive);
		}
	}
}

void MenuModels::RotateToModel(SideFilter inSideFilter)
{
	if (!m_SceneRotator)
	{
		return;
	}
	if (inSideFilter == SideFilter::Enforcer)
	{
		m_SceneRotator->RotateToCop();
	}
	else if (inSideFilter == SideFilter::Heister)
	{
		m_SceneRotator->RotateToHeister();
	}
}

// --- Poses ---

int MenuModels::GetPose(int inCategory)
{
	return inCategory == 0 ? engine::Random::Range(1, 5) : engine::Random::Range(5, 9);
}

void MenuModels::SetAnimPose(SideHolder& outHolder, SceneObject* inBody, const Order& inOrder)
{
	if (m_IsFirstLoad)
	{
		outHolder.m_Pose = RandomPose();
	}
	if (inBody != nullptr)
	{
		StartTask(ShowPose(inBody, inOrder.DestroysPrevious ? outHolder.m_Pose : RandomPose(),
		                   !PlayerDefs::GetIsMaleForCharacter(inOrder.Character)));
	}
}

engine::Task MenuModels::ShowPose(Ref<SceneObject> inBody, int inPose, bool inIsFemale)
{
	const Ref<engine::Animator> animator = inBody->GetComponentInChildren<engine::Animator>();
	if (!animator)
	{
		co_return;
	}
	// Out of view until the animator is ready, so that the bind pose is never seen.
	const Vector3 place = inBody->LocalPosition();
	inBody->SetLocalPosition({0.0f, HIDING_HEIGHT, 0.0f});
	while (animator && !animator->IsInitialized())
	{
		co_await engine::NextFrame();
	}
	if (animator && inBody)
	{
		animator->SetInteger(MenuModelParts::MENU_IDLE, inPose);
		animator->SetBool(MenuModelParts::IS_FEMALE, inIsFemale);
		inBody->SetLocalPosition(place);
	}
}

void MenuModels::SetAnimWeapon(const std::string& inWeapon, SceneObject* outBody)
{
	if (outBody == nullptr || inWeapon.empty())
	{
		return;
	}
	const std::optional<WeaponDefs::WeaponID> weapon = engine::EnumFromName<WeaponDefs::WeaponID>(inWeapon);
	if (!weapon)
	{
		engine::Log::Error("There is no weapon " + inWeapon);
		return;
	}
	auto* animator = outBody->GetComponent<engine::Animator>();
	if (animator != nullptr && animator->IsInitialized())
	{
		animator->SetInteger(MenuModelParts::WEAPON_ID, static_cast<int>(*weapon));
	}
}

engine::Task MenuModels::WaitForResources(Ref<SceneObject> inObject)
{
	return MenuModelParts::WaitForResources(inObject);
}
