#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <string>

namespace engine
{
class Image;
class Label;
class Material;
class RawImage;
} // namespace engine

// Base class for the cells of the loadout and inventory grids: an item's image, which appears with a glitch effect, its
// name and its rarity.
class ItemCell : public engine::Component
{
public:
	std::string ItemId;

	void ShowBorder(bool inIsShown);

	// Scales the image to fit, keeping its aspect ratio.
	static void FitInto(engine::RawImage& outImage, engine::Vector2 inRoom);

	void HandleEnabled() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	// Selects the big or the small image. Long weapons have the big one.
	void ChoosePicture(const TokenData& inToken, bool inIsBig);
	// Fits the image into its parent object.
	void FitPicture();
	// Loads and shows the image now, or when the cell is enabled.
	void AppearWithItem();
	void ShowRarity(Rarity inRarity);
	// Greys the cell out if the player doesn't own the item.
	void ShowOwned(const TokenData& inToken, bool inIsOwned);

	engine::Ref<engine::Image> Background;
	engine::Ref<engine::Image> Banner;
	engine::Ref<engine::Label> Name;
	engine::Ref<engine::RawImage> IconBig;
	engine::Ref<engine::RawImage> IconSmall;
	engine::Ref<engine::Label> Level;
	engine::Ref<engine::SceneObject> Border; // hidden while the cell is selected
	engine::Ref<engine::Label> RarityName;
	engine::Ref<engine::Image> StripeImage;
	engine::Ref<engine::Image> IconRarityImage;

	bool IsNotOwned = false;
	std::string _iconImageUrl;
	bool _loadIcon = false; // when the cell is enabled
	engine::Ref<engine::RawImage> _icon;
	SpriteLoader::RequestHolder m_RequestHolder;

private:
	engine::Task LoadWithFx();
	void OnIconLoaded();

	std::shared_ptr<engine::Material> InvertMaterial;       // for items that the player doesn't own
	std::shared_ptr<engine::Material> GlitchMaterial;       // while an image appears
	std::shared_ptr<engine::Material> GlitchInvertMaterial; // both of the above
};
