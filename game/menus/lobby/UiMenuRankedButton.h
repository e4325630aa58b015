#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Button;
class Image;
class Label;
class Material;
} // namespace engine

// Button to the ranked matches. Locked until the player has enough wins; then it shows their number.
class UiMenuRankedButton final : public engine::Component
{
public:
	// Returns a text with the player's wins and the number that unlocks ranked matches.
	static std::string VictoriesLeft();

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowUnlocked();
	void ShowLocked();

	engine::Ref<engine::Button> RankedButton;
	std::vector<engine::Ref<engine::Image>> ButtonImages;
	engine::Ref<engine::Image> RankedBgOutline;
	std::shared_ptr<engine::Material> GreyscaleMaterial;
	engine::Ref<engine::SceneObject> RankBadge;
	engine::Ref<engine::SceneObject> SeasonLabel;
	engine::Ref<engine::SceneObject> DisabledRankedLabel;
	engine::Ref<engine::SceneObject> EnabledRankedLabel;
	engine::Ref<engine::SceneObject> SeasonInfoText;
	engine::Ref<engine::Label> VictoriesLeftText;
	engine::Ref<engine::Label> DurationText;
	engine::Ref<engine::Label> RoundsText;
};
