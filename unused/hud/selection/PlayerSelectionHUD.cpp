/*
 * Fills the details panel for one build: name, side icon, stats and levels at once, item icons and
 * character models in tasks of their own. SetPlayer is the entry point and may be called again
 * while an earlier build is still loading. The character task is then stopped and replaced,
 * because all models go under the same root object. The models are loaded one by one, and the
 * panel's other contents don't wait for them.
 */
#include "unused/hud/selection/PlayerSelectionHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/selection/BuildStats.h"
#include "game/hud/selection/PreviewInfoHUD.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/menus/loadouts/turntable/ScopedHide.h"

using SpriteLoader::ItemType;

namespace
{
const engine::Registration<PlayerSelectionHUD> PLAYER_SELECTION_HUD_REGISTRATION("PlayerSelectionHUD");
} // namespace

void PlayerSelectionHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CopIcon", &PlayerSelectionHUD::m_CopIcon);
	outType.Field("m_HeisterIcon", &PlayerSelectionHUD::m_HeisterIcon);
	outType.Field("m_CharacterImage", &PlayerSelectionHUD::m_CharacterImage);
	outType.Field("m_PrimaryImage", &PlayerSelectionHUD::m_PrimaryImage);
	outType.Field("m_MaskImage", &PlayerSelectionHUD::m_MaskImage);
	outType.Field("m_SecondaryImage", &PlayerSelectionHUD::m_SecondaryImage);
	outType.Field("m_ArmorImage", &PlayerSelectionHUD::m_ArmorImage);
	outType.Field("m_ThrowableImage", &PlayerSelectionHUD::m_ThrowableImage);
	outType.Field("m_AbilitImage", &PlayerSelectionHUD::m_AbilitImage);
	outType.Field("m_CharacterText", &PlayerSelectionHUD::m_CharacterText);
	outType.Field("m_HealthText", &PlayerSelectionHUD::m_HealthText);
	outType.Field("m_ArmorText", &PlayerSelectionHUD::m_ArmorText);
	outType.Field("m_RPMText", &PlayerSelectionHUD::m_RPMText);
	outType.Field("m_CharacterLevel", &PlayerSelectionHUD::m_CharacterLevel);
	outType.Field("m_PrimaryLevel", &PlayerSelectionHUD::m_PrimaryLevel);
	outType.Field("m_SecondaryLevel", &PlayerSelectionHUD::m_SecondaryLevel);
	outType.Field("m_ArmorLevel", &PlayerSelectionHUD::m_ArmorLevel);
	outType.Field("m_ThrowableLevel", &PlayerSelectionHUD::m_ThrowableLevel);
	outType.Field("m_AbilitLevel", &PlayerSelectionHUD::m_AbilitLevel);
	outType.Field("m_CharactersRoot", &PlayerSelectionHUD::m_CharactersRoot);
}

void PlayerSelectionHUD::HandleDestroyed()
{
	// The request holders are released only here. Disabling the panel just marks it as empty and
	// keeps them.
	BuildStats::Release(m_RequestHolders);
}

int PlayerSelectionHUD::GetDps(const ClassBuild& inBuild)
{
	return BuildStats::GetDps(inBuild);
}

void PlayerSelectionHUD::SetPlayer(const ClassBuild& inBuild)
{
	m_IsEmpty = false;
	m_CharacterText->SetText(BuildStats::CharacterName(inBuild));
	m_CharacterText->SetColor(BuildStats::SideColor(inBuild));
	const bool isPolice = BuildStats::IsPolice(inBuild);
	m_CopIcon->SetActive(isPolice);
	m_HeisterIcon->SetActive(!isPolice);
	BuildStats::SetStats(inBuild, m_HealthText, m_ArmorText, m_RPMText);
	BuildStats::SetText(m_CharacterLevel, std::to_string(inBuild.CharacterLevel()));
	BuildStats::SetLevels(inBuild, m_PrimaryLevel, m_SecondaryLevel, m_ArmorLevel, m_ThrowableLevel, m_AbilitLevel);
	StartTask(LoadImages(inBuild));
	// The old task must stop before its handle is overwritten, since the handle is the only way to
	// reach it. Otherwise two builds would load into m_CharactersRoot at the same time.
	m_Loading.Stop();
	m_Loading = StartTask(LoadCharacter(inBuild));
}

engine::Task PlayerSelectionHUD::LoadImages(ClassBuild inBuild)
{
	const BuildStats::Names names = BuildStats::NamesOf(inBuild);
	// Each image has a holder of its own, with indices 0 to 6 matching the seven created in the
	// constructor. Another icon here needs a larger vector there.
	return BuildStats::LoadIcons({{m_CharacterImage, m_RequestHolders[0], ItemType::Character, names.Character},
	                              {m_PrimaryImage, m_RequestHolders[1], ItemType::PrimaryWeapon, names.Primary},
	                              {m_MaskImage, m_RequestHolders[2], ItemType::Mask, names.Mask},
	                              {m_SecondaryImage, m_RequestHolders[3], ItemType::SecondaryWeapon, names.Secondary},
	                              {m_ArmorImage, m_RequestHolders[4], ItemType::Armor, names.Armor},
	                              {m_ThrowableImage, m_RequestHolders[5], ItemType::Throwable, names.Throwable},
	                              {m_AbilitImage, m_RequestHolders[6], ItemType::Ability, names.Ability}});
}

// Takes the build by value because the task outlives the call that started it, and a reference
// could dangle after the first wait.
engine::Task PlayerSelectionHUD::LoadCharacter(ClassBuild inBuild)
{
	const engine::Ref<MenuModels> models = MenuModels::Instance();
	// Without the model component only the 3D part is left out; SetPlayer has already set the
	// texts and started the icons.
	if (!models)
	{
		co_return;
	}
	const PreviewInfoHUD::BuildItems items = PreviewInfoHUD::GetClientBuild(inBuild);
	// Stays in scope until the task ends, so it spans every wait in the loop and is also undone on
	// the early return.
	const ScopedHide hidden(m_CharactersRoot);
	for (std::size_t slot = 0; slot < items.size(); ++slot)
	{
		const ItemType type = PreviewInfoHUD::m_ItemTypes[slot];
		// Slots without an item name and the secondary weapon get no model.
		if (items[slot].empty() || type == ItemType::SecondaryWeapon)
		{
			continue;
		}
		const engine::TaskHandle loading =
		    models->StartTask(models->LoadItem(items[slot], type, SpriteLoader::SideFilter::Heister, m_IsFirstLoad,
		                                       inBuild.PlayerCharacter, m_CharactersRoot, true, true, 0));
		// Waits for each item before starting the next, so the items arrive in slot order.
		co_await loading;
		// The component may have been destroyed during the wait, so the reference is checked again
		// before the loop uses it for the next item.
		if (!models)
		{
			co_return;
		}
		PreviewInfoHUD::ShowLoaded();
	}
	// Reached only when the loop has gone through all slots. A task that was stopped or left early
	// keeps the flag set, and the next build again counts as the first load.
	m_IsFirstLoad = false;
}
