#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

#include "engine/core/Fields.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/menus/loadouts/turntable/MenuModels.h"

using engine::SceneObject;

namespace
{

const engine::Registration<Menu3DObjectsManager> MENU_3D_OBJECTS_MANAGER("Menu3DObjectsManager");

} // namespace

void Menu3DObjectsManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Root", &Menu3DObjectsManager::m_Root);
}

engine::Task Menu3DObjectsManager::ShowFirstCharacter()
{
	using ItemType = SpriteLoader::ItemType;
	MenuModels* models = MenuModels::Instance();
	if (models == nullptr || PfPlayerData::LoadoutBuilds.IsEmpty())
	{
		co_return;
	}
	LoadoutData build;
	PfPlayerData::ConvertBuildDataIntoLoadoutData(PfPlayerData::LoadoutBuilds.begin()->second, build);
	const std::pair<ItemType, const std::optional<LoadoutItem>*> parts[] = {{ItemType::Character, &build.Character},
	                                                                        {ItemType::PrimaryWeapon, &build.Primary}};
	if (!build.Character)
	{
		co_return;
	}
	const auto character = engine::EnumFromName<PlayerDefs::PlayerCharacter>(build.Character->CatalogItem);
	for (const auto& [type, item] : parts)
	{
		if (*item && character)
		{
			engine::Task load = models->LoadItem((*item)->CatalogItem, type, SpriteLoader::SideFilter::Heister, true,
			                                     *character, m_Root, false, true, 0);
			co_await std::move(load);
		}
	}
}
