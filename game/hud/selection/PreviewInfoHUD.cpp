#include "game/hud/selection/PreviewInfoHUD.h"

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/Physics.h"
#include "game/hud/selection/BuildStats.h"
#include "game/menus/loadouts/turntable/MenuModelParts.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/menus/loadouts/turntable/PreviewLoadLock.h"
#include "game/menus/loadouts/turntable/ScopedHide.h"
#include "game/stats/results/MostValuablePlayerLoader.h"

using engine::Ref;
using engine::SceneObject;

namespace
{

constexpr float SECONDS_TO_POSE = 0.1f;

bool MustWait(const PreviewInfoHUD& inPreview)
{
	const MenuModels* models = MenuModels::Instance();
	return models != nullptr && (models->IsLoading() || (!inPreview.IsPlayer && !models->IsPlayerLoaded()));
}

} // namespace

void PreviewInfoHUD::InitIndices()
{
	m_PoseIndices = std::make_shared<std::vector<int>>(std::vector{2, 3, 4, 5});
}

PreviewInfoHUD::BuildItems PreviewInfoHUD::GetClientBuild(const ClassBuild& inBuild)
{
	const BuildStats::Names names = BuildStats::NamesOf(inBuild);
	return {names.Character, names.Mask, "", names.Armor, names.Primary, names.Secondary, ""};
}

void PreviewInfoHUD::ShowLoaded()
{
	const MenuModels* models = MenuModels::Instance();
	if (SceneObject* loaded = models->LastLoadedSceneObject())
	{
		Extensions::SetLayer(*loaded, Physics::UI, true);
	}
	for (const Ref<SceneObject>& armor : *models->LastLoadedSceneObjects())
	{
		if (armor)
		{
			Extensions::SetLayer(*armor, Physics::UI, true);
		}
	}
}

engine::Task PreviewInfoHUD::LoadCharacter(ClassBuild inBuild, Ref<SceneObject> inRoot,
                                           std::shared_ptr<PreviewInfoHUD> ioPreview, bool inDestroyPreviousCharacter,
                                           SpriteLoader::SideFilter inSideFilter, int inTaskID)
{
	const BuildItems items = GetClientBuild(inBuild);
	const ScopedHide hidden(inRoot);
	while (MustWait(*ioPreview))
	{
		co_await engine::NextFrame();
	}
	const Ref<MenuModels> models = MenuModels::Instance();
	if (inTaskID != ioPreview->TaskID || !models)
	{
		co_return;
	}
	const PreviewLoadLock lock;
	if (!inDestroyPreviousCharacter && ioPreview->Character)
	{
		ioPreview->Character->Destroy();
	}
	for (std::size_t slot = 0; slot < items.size(); ++slot)
	{
		const ItemType type = m_ItemTypes[slot];
		if (items[slot].empty() || type == ItemType::SecondaryWeapon)
		{
			continue;
		}
		const engine::TaskHandle loading = models->StartTask(
		    models->LoadItem(items[slot], type, inSideFilter, ioPreview->m_IsFirstLoad, inBuild.PlayerCharacter, inRoot,
		                     true, inDestroyPreviousCharacter, inBuild.SkinIDs[slot]));
		co_await loading;
		if (!models)
		{
			co_return;
		}
		const Ref<SceneObject> loaded = models->LastLoadedSceneObject();
		ShowLoaded();
		if (loaded && type == ItemType::Character)
		{
			ioPreview->Character = loaded;
			if (!inDestroyPreviousCharacter)
			{
				const engine::TaskHandle posing = models->StartTask(SetPose(loaded, m_PoseIndices, ioPreview));
				co_await posing;
			}
		}
		else if (loaded && type == ItemType::PrimaryWeapon)
		{
			models->StartTask(MostValuablePlayerLoader::SetWeaponPose(items[slot], ioPreview->Character));
		}
	}
	ioPreview->m_IsFirstLoad = false;
	if (ioPreview->IsPlayer && inTaskID == ioPreview->TaskID)
	{
		models->SetIsPlayerLoaded(true);
	}
}

engine::Task PreviewInfoHUD::SetPose(Ref<SceneObject> inModel, Poses ioPoses, std::shared_ptr<PreviewInfoHUD> ioPreview)
{
	co_await engine::Seconds(SECONDS_TO_POSE);
	const Ref<engine::Animator> animator = inModel ? inModel->GetComponentInChildren<engine::Animator>(true) : nullptr;
	while (animator && !animator->IsInitialized())
	{
		co_await engine::NextFrame();
	}
	if (!animator)
	{
		co_return;
	}
	if (ioPreview->PoseIndex == -1 && !ioPoses->empty())
	{
		const int place = engine::Random::Range(0, static_cast<int>(ioPoses->size()));
		ioPreview->PoseIndex = (*ioPoses)[static_cast<std::size_t>(place)];
		ioPoses->erase(ioPoses->begin() + place);
	}
	if (ioPreview->PoseIndex != -1)
	{
		animator->SetInteger(MenuModelParts::MENU_IDLE, ioPreview->PoseIndex);
	}
}
