#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

#include <vector>

namespace engine
{
class Label;
}
class UiInfamyDailyPath;
class UiInfamyUnlockScreen;

// The infamy track in the main menu: shows the character that the player earns next, with a tick for each of its three
// points. With all three, a press unlocks the character. After the last one, it shows the daily win rewards.
class UiInfamyButton final : public engine::Component
{
public:
	void SetupInfamy();
	void InfamyPressed();

	void HandleEnabled() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowItem(const engine::Ref<engine::RawImage>& outIcon, const std::string& inItemId);
	void ClaimItem();

	engine::Ref<engine::SceneObject> UnlockPath;
	engine::Ref<engine::SceneObject> UnlockClaim;
	engine::Ref<engine::Label> Title;
	engine::Ref<UiInfamyUnlockScreen> InfamyUnlockScreen;
	std::vector<engine::Ref<engine::SceneObject>> QuestDone;
	engine::Ref<engine::RawImage> IconPath;
	engine::Ref<engine::Label> NamePath;
	engine::Ref<engine::RawImage> IconClaim;
	engine::Ref<UiInfamyDailyPath> DailyPath;
	engine::Ref<engine::SceneObject> DailyRewardsObject;
	SpriteLoader::RequestHolder m_RequestHolder;
};
