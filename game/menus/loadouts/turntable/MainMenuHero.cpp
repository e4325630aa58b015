#include "game/menus/loadouts/turntable/MainMenuHero.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/menus/loadouts/turntable/ScopedHide.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>

using engine::SceneObject;

namespace
{

const engine::Registration<MainMenuHero> MAIN_MENU_HERO_REGISTRATION("MainMenuHero");

// Screens that leave half of their space to the character.
constexpr const char* SCREENS_WITH_HERO[] = {"MainMenu", "SetNameScreen", "WelcomeScreen"};
constexpr const char* BUILD_SCREEN = "LoadoutBuildConfig";
constexpr double SECONDS_TO_COME = 0.3;
constexpr double SECONDS_FOR_OTHERS_TO_LEAVE = 0.3;
const engine::Vector3 HIDDEN_OFFSET(-6.0f, 0.0f, 0.0f); // out of view on 32:9 displays, too

} // namespace

void MainMenuHero::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Root", &MainMenuHero::m_Root);
}

void MainMenuHero::HandleEnabled()
{
	// Disabling the stage, for the opening of a safe, has reset the character's pose or interrupted its loading.
	if (!m_ShownBuildKey.empty())
	{
		ReloadCharacter();
	}
}

void MainMenuHero::ReloadCharacter()
{
	Ui::Common::UiTools::EmptyList(*m_Root);
	StartTask(ShowFirstCharacter());
}

void MainMenuHero::HandleStarted()
{
	m_Place = m_Root->LocalPosition();
	StartTask(ShowFirstCharacter());
}

void MainMenuHero::HandleLateUpdate()
{
	const bool isSeen =
	    std::any_of(std::begin(SCREENS_WITH_HERO), std::end(SCREENS_WITH_HERO), engine::UiManager::IsVisible);
	if (isSeen != m_IsSeen)
	{
		m_IsSeen = isSeen;
		engine::Tween::StopAll(*m_Root);
		// The characters of the loadouts leave to the side from which this one comes.
		const auto* stages = engine::FindComponent<Menu3DObjectsManager>();
		const bool isWaiting = isSeen && stages != nullptr && stages->LoadoutRoot->IsActive();
		engine::Tween::MoveTo(*m_Root, isSeen ? m_Place : m_Place + HIDDEN_OFFSET, SECONDS_TO_COME)
		    .SetDelay(isWaiting ? SECONDS_FOR_OTHERS_TO_LEAVE : 0.0);
	}
	// Shows a changed build as soon as the player has left the build screen.
	const bool isChosen = !engine::UiManager::IsVisible(BUILD_SCREEN);
	if (isChosen && !m_IsLoadingCharacter && !m_ShownBuildKey.empty() && m_ShownBuildKey != CurrentBuildKey())
	{
		ReloadCharacter();
	}
}

std::string MainMenuHero::CurrentBuildKey()
{
	if (PfPlayerData::LoadoutBuilds.IsEmpty())
	{
		return {};
	}
	const LoadoutBuildData& build = PfPlayerData::LoadoutBuilds.begin()->second;
	return build.ToString() + build.Mask;
}

engine::Task MainMenuHero::ShowFirstCharacter()
{
	using ItemType = SpriteLoader::ItemType;
	const engine::Ref<MenuModels> models = MenuModels::Instance();
	if (!models || PfPlayerData::LoadoutBuilds.IsEmpty())
	{
		co_return;
	}
	LoadoutData build;
	PfPlayerData::ConvertBuildDataIntoLoadoutData(PfPlayerData::LoadoutBuilds.begin()->second, build);
	const auto character = build.Character
	                           ? engine::EnumFromName<PlayerDefs::PlayerCharacter>(build.Character->CatalogItem)
	                           : std::nullopt;
	if (!character)
	{
		co_return;
	}
	m_IsLoadingCharacter = true;
	m_ShownBuildKey = CurrentBuildKey();
	const ScopedHide hidden(Holder()); // not m_Root, which may be sliding in
	struct Part
	{
		ItemType Type;
		std::optional<LoadoutItem> Item;
		int Skin;
	};
	const std::vector<Part> parts{{ItemType::Character, build.Character, 0},
	                              {ItemType::Mask, build.Mask, 0},
	                              {ItemType::Armor, build.Armor, build.ArmorSkin},
	                              {ItemType::PrimaryWeapon, build.Primary, build.PrimarySkin}};
	for (const Part& part : parts)
	{
		if (part.Item)
		{
			co_await models->LoadItem(part.Item->CatalogItem, part.Type, SpriteLoader::SideFilter::Heister,
			                          part.Type == ItemType::Character, *character, m_Root, false, true, part.Skin);
		}
	}
	m_IsLoadingCharacter = false;
}
