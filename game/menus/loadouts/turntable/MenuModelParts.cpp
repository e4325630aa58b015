#include "game/menus/loadouts/turntable/MenuModelParts.h"

#include "engine/core/LoadThrottle.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Renderer.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "game/backend/title/TitleRecords.h"
#include "game/characters/appearance/ArmorLinker.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

using engine::SceneObject;

namespace
{

constexpr double LOADING_SECONDS = 10.0;
// Minimum height on screen, as a fraction. So small that the model is always visible.
constexpr float MIN_LOD_HEIGHT = 0.01f;

} // namespace

std::string MenuModelParts::ArmourName(const std::string& inItem, bool inIsMale, bool inIsPolice)
{
	return ArmorDefs::MENU_ARMOR_PREFIX + std::string(inIsMale ? PlayerDefs::MAN_PREFIX : PlayerDefs::WOMAN_PREFIX) +
	       inItem + (inIsPolice ? "Cop" : "");
}

bool MenuModelParts::IsNoArmour(const std::string& inItem)
{
	return inItem.find("NoArmour") != std::string::npos;
}

std::pair<std::string, std::string> MenuModelParts::ModelOf(const TokenData& inItem, const TokenData& inWearer)
{
	const std::string plain = PlayerDefs::MENU_CHARACTER_PREFIX + inItem.ItemID;
	switch (inItem.Category)
	{
	case Category::Armor:
		return {ARMOURS, ArmourName(inItem.ItemID, !inWearer.IsFemale, inWearer.Group == Group::Cop)};
	case Category::Character:
		return {CHARACTERS, plain};
	case Category::Ability:
		return {ABILITIES, plain};
	case Category::Mask:
		return {MASKS, MaskDefs::MENU_MASK_PREFIX + inItem.ItemID};
	default:
		return {WEAPONS, WeaponDefs::MENU_WEAPON_PREFIX + inItem.ItemID};
	}
}

bool MenuModelParts::HasSkins(Category inCategory)
{
	return inCategory == Category::Primary || inCategory == Category::Secondary || inCategory == Category::Armor;
}

engine::TaskOf<engine::Template> MenuModelParts::Read(std::string inFolder, std::string inName)
{
	engine::ResourceRequest<engine::Template> request(inFolder + "/" + inName, engine::LoadPriority::High);
	const double deadline = engine::Time::Now() + LOADING_SECONDS;
	while (!request.IsDone() && engine::Time::Now() < deadline)
	{
		co_await engine::NextFrame();
	}
	if (request.Asset() == nullptr)
	{
		engine::Log::Error("Menu model not loaded: " + inFolder + "/" + inName);
		co_return engine::Template();
	}
	co_return *request.Asset();
}

void MenuModelParts::ForceSetLODto0(SceneObject& outObject)
{
	for (engine::LodGroup* group : outObject.GetComponentsInChildren<engine::LodGroup>(true))
	{
		std::vector<engine::LodGroup::Level> levels = group->Levels();
		if (levels.empty())
		{
			continue;
		}
		for (std::size_t i = 1; i < levels.size(); ++i)
		{
			for (const engine::Ref<engine::Renderer>& renderer : levels[i].Renderers)
			{
				if (renderer)
				{
					renderer->Holder().RemoveComponent(*renderer);
				}
			}
		}
		levels.resize(1);
		levels.front().Height = MIN_LOD_HEIGHT;
		group->SetLevels(std::move(levels));
	}
}

SceneObject* MenuModelParts::AttachArmour(SceneObject& outArmour, SceneObject& outBody)
{
	const auto* pointer = outBody.GetComponent<SkinnedMeshPointer>();
	engine::SkinnedRenderer* body = pointer != nullptr ? pointer->SkinnedMesheRenderer() : nullptr;
	if (body == nullptr)
	{
		engine::Log::Error("Could not find SkinnedMeshPointer on " + outBody.Name());
		return nullptr;
	}
	auto* skin = outArmour.GetComponentInChildren<engine::SkinnedRenderer>(true);
	if (skin == nullptr)
	{
		engine::Log::Error("Could not find a SkinnedRenderer in " + outArmour.Name());
		return nullptr;
	}
	auto* loader = outArmour.GetComponentInChildren<ResourceLoader_Texture>(true);
	SceneObject& part = skin->Holder();
	Extensions::LinkAndResetTransform(part, &outBody);
	skin->SetRootBone(ArmorLinker::GetBone(body, skin->RootBone()));
	ArmorLinker::LinkBones(body, *skin);
	if (loader != nullptr && &loader->Holder() != &part)
	{
		Extensions::LinkAndResetTransform(loader->Holder(), &part);
	}
	outArmour.Destroy();
	return &part;
}

engine::Task MenuModelParts::WaitForResources(engine::Ref<SceneObject> inObject)
{
	if (!inObject)
	{
		co_return;
	}
	std::vector<engine::Ref<ResourceLoader_Texture>> loaders;
	for (ResourceLoader_Texture* loader : inObject->GetComponentsInChildren<ResourceLoader_Texture>())
	{
		loaders.emplace_back(loader);
	}
	for (const engine::Ref<ResourceLoader_Texture>& loader : loaders)
	{
		while (loader && loader->Holder().IsActive() && !loader->IsAllLoaded())
		{
			co_await engine::NextFrame();
		}
	}
}
