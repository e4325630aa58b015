// Assembles the characters on the stages: the second half of Menu3DObjectsManager.
#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Template.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/characters/appearance/MaskLoadedHandler.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"
#include "game/menus/loadouts/turntable/MenuModelParts.h"
#include "game/menus/loadouts/turntable/ScopedHide.h"

using engine::Ref;
using engine::SceneObject;

namespace
{

constexpr double UNUSED_SECONDS = 2.0;

std::string ModelOf(const std::optional<LoadoutItem>& inItem)
{
	return inItem ? inItem->CatalogItem : std::string();
}

std::optional<int> WeaponNumber(const std::string& inItemId)
{
	const auto weapon = engine::EnumFromName<WeaponDefs::WeaponID>(inItemId);
	if (!weapon)
	{
		engine::Log::Error("There is no weapon '" + inItemId + "'");
		return std::nullopt;
	}
	return static_cast<int>(*weapon);
}

} // namespace

// RAII lock: only one character at a time is loaded into a holder.
class AssemblyLock
{
public:
	explicit AssemblyLock(std::shared_ptr<Menu3DObjectsManager::SideHolder> outHolder) : m_Holder(std::move(outHolder))
	{
		m_Holder->IsLoading = true;
	}
	~AssemblyLock() { m_Holder->IsLoading = false; }
	AssemblyLock(const AssemblyLock&) = delete;
	AssemblyLock& operator=(const AssemblyLock&) = delete;

private:
	std::shared_ptr<Menu3DObjectsManager::SideHolder> m_Holder;
};

engine::Task Menu3DObjectsManager::LoadFullCharacterMain(SideHolderPtr outHolder, LoadoutData inLoadout,
                                                         Ref<SceneObject> inHeisterRoot, Ref<SceneObject> inCopRoot)
{
	const TokenDataPtr* token = inLoadout.Character ? PfGameData::TokensData.Find(inLoadout.Character->Name) : nullptr;
	const bool isHeister = token != nullptr && (*token)->Group == Group::Heister;
	return Assemble(std::move(outHolder), std::move(inLoadout), isHeister ? inHeisterRoot : inCopRoot, DEFAULT_POSE);
}

engine::Task Menu3DObjectsManager::LoadFullCharacterBuild(SideHolderPtr outHolder, LoadoutData inLoadout,
                                                          Ref<SceneObject> inRoot, int inPose)
{
	return Assemble(std::move(outHolder), std::move(inLoadout), std::move(inRoot), inPose);
}

engine::Task Menu3DObjectsManager::Assemble(SideHolderPtr outHolder, LoadoutData inLoadout, Ref<SceneObject> inRoot,
                                            int inPose)
{
	while (outHolder->IsLoading)
	{
		co_await engine::NextFrame();
	}
	const AssemblyLock turn(outHolder);
	for (Ref<SceneObject>* part :
	     {&outHolder->Character, &outHolder->Mask, &outHolder->Primary, &outHolder->Secondary, &outHolder->Armour})
	{
		if (*part)
		{
			(*part)->Destroy();
		}
		*part = nullptr;
	}
	const TokenDataPtr* found = inLoadout.Character ? PfGameData::TokensData.Find(inLoadout.Character->Name) : nullptr;
	if (found == nullptr || !inRoot)
	{
		co_return;
	}
	const TokenDataPtr token = *found;
	const std::string prefix = PlayerDefs::MENU_CHARACTER_PREFIX;
	const Ref<SceneObject> body =
	    co_await Load(MenuModelParts::CHARACTERS, prefix + ModelOf(inLoadout.Character), inRoot);
	if (!body)
	{
		co_return;
	}
	outHolder->Character = body;
	// Hide the body only, because the stage may move meanwhile.
	const ScopedHide hidden(body);
	SetPose(*body, ModelOf(inLoadout.Primary), token->IsFemale, inPose);

	outHolder->Mask = co_await LoadPart(MenuModelParts::MASKS, MaskDefs::MENU_MASK_PREFIX + ModelOf(inLoadout.Mask),
	                                    body, MenuModelParts::HEAD, -1);
	if (!outHolder->Mask)
	{
		engine::Log::Warning("loaded GO is null");
		co_return;
	}
	outHolder->Mask->SetLocalScale(engine::Vector3::One() * (token->IsFemale ? MaskDefs::WOMAN_MASK_SCALE : 1.0f));
	MaskLoadedHandler::HideTail(MaskLoadedHandler::FindTail(*body));

	outHolder->Primary = co_await LoadPart(MenuModelParts::WEAPONS, prefix + ModelOf(inLoadout.Primary), body,
	                                       MenuModelParts::RIGHT_HAND, inLoadout.PrimarySkin);
	if (!outHolder->Primary)
	{
		co_return;
	}
	outHolder->Secondary = co_await LoadPart(MenuModelParts::WEAPONS, prefix + ModelOf(inLoadout.Secondary), body,
	                                         MenuModelParts::LEFT_HAND, inLoadout.SecondarySkin);
	if (!outHolder->Secondary)
	{
		co_return;
	}
	SetSecondaryPose(*body, ModelOf(inLoadout.Secondary));
	// The pose may have changed meanwhile.
	if (const auto* animator = body->GetComponentInChildren<engine::Animator>())
	{
		UpdateSecondaryVisibility(*outHolder, animator->GetInteger(MenuModelParts::MENU_IDLE));
	}
	if (!MenuModelParts::IsNoArmour(ModelOf(inLoadout.Armor)))
	{
		const std::string armour =
		    MenuModelParts::ArmourName(ModelOf(inLoadout.Armor), !token->IsFemale, token->Group != Group::Heister);
		outHolder->Armour = co_await LoadArmour(armour, body, inLoadout.ArmorSkin);
		if (!outHolder->Armour)
		{
			co_return;
		}
	}
	co_await MenuModelParts::WaitForResources(body);
	++m_AssetsTaskID;
	StartTask(UnloadUnusedAssets(m_AssetsTaskID));
}

Menu3DObjectsManager::LoadingTask Menu3DObjectsManager::Load(std::string inFolder, std::string inName,
                                                             Ref<SceneObject> inTransform)
{
	const engine::Template model = co_await MenuModelParts::Read(inFolder, inName);
	if (!model)
	{
		co_return nullptr;
	}
	SceneObject* made = model.Instantiate(inTransform.Get());
	made->SetName(inName);
	co_return made;
}

// For masks and weapons. A negative inSkinId leaves the skin as it is.
Menu3DObjectsManager::LoadingTask Menu3DObjectsManager::LoadPart(std::string inFolder, std::string inName,
                                                                 Ref<SceneObject> inBody, std::string inPlace,
                                                                 int inSkinId)
{
	const Ref<SceneObject> place = inBody ? TransformUtilities::FindDeepChild(*inBody, inPlace) : nullptr;
	if (!place)
	{
		co_return nullptr;
	}
	const Ref<SceneObject> part = co_await Load(inFolder, inName, place);
	if (part)
	{
		MenuModelParts::ForceSetLODto0(*part);
		if (inSkinId >= 0)
		{
			EquipSkin::SetSkinMaterial(part.Get(), inSkinId);
		}
		part->SetActive(true);
	}
	co_return part;
}

Menu3DObjectsManager::LoadingTask Menu3DObjectsManager::LoadArmour(std::string inName, Ref<SceneObject> inBody,
                                                                   int inSkinId)
{
	const Ref<SceneObject> armour = co_await Load(MenuModelParts::ARMOURS, inName, nullptr);
	if (!armour || !inBody)
	{
		co_return armour;
	}
	EquipSkin::SetSkinMaterial(armour.Get(), inSkinId);
	co_return MenuModelParts::AttachArmour(*armour, *inBody);
}

void Menu3DObjectsManager::SetPose(SceneObject& outCharacter, const std::string& inPrimaryItemId, bool inIsFemale,
                                   int inPose)
{
	auto* animator = outCharacter.GetComponentInChildren<engine::Animator>();
	const std::optional<int> weapon = animator != nullptr ? WeaponNumber(inPrimaryItemId) : std::nullopt;
	if (weapon)
	{
		animator->SetInteger(MenuModelParts::WEAPON_ID, *weapon);
		animator->SetBool(MenuModelParts::IS_FEMALE, inIsFemale);
		animator->SetInteger(MenuModelParts::MENU_IDLE, inPose);
	}
}

void Menu3DObjectsManager::SetSecondaryPose(SceneObject& outCharacter, const std::string& inSecondaryItemId)
{
	auto* animator = outCharacter.GetComponentInChildren<engine::Animator>();
	const std::optional<int> weapon = animator != nullptr ? WeaponNumber(inSecondaryItemId) : std::nullopt;
	if (weapon)
	{
		animator->SetInteger(MenuModelParts::WEAPON_ID_LEFT, *weapon);
	}
}

engine::Task Menu3DObjectsManager::UnloadUnusedAssets(int inTaskID)
{
	co_await engine::Seconds(UNUSED_SECONDS);
	if (m_AssetsTaskID == inTaskID)
	{
		engine::Resources::UnloadUnused();
	}
}
