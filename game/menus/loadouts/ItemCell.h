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

// What the cells of the loadouts' and the inventory's grids have in common: an item's picture, which appears with a
// flicker, its name and its rarity.
class ItemCell : public engine::Component
{
public:
	std::string ItemId;

	void ShowBorder(bool inIsShown);

	// As large as its place allows, without changing its shape.
	static void FitInto(engine::RawImage& outImage, engine::Vector2 inRoom);

	void HandleEnabled() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	// Long weapons have the big picture.
	void ChoosePicture(const TokenData& inToken, bool inIsBig);
	// Into the object above it.
	void FitPicture();
	// At once, or as soon as the cell can be seen.
	void AppearWithItem();
	void ShowRarity(Rarity inRarity);
	// Its own colour for what the player owns, grey for the others.
	void ShowOwned(const TokenData& inToken, bool inIsOwned);

	engine::Ref<engine::Image> Background;
	engine::Ref<engine::Image> Banner;
	engine::Ref<engine::Label> Name;
	engine::Ref<engine::RawImage> IconBig;
	engine::Ref<engine::RawImage> IconSmall;
	engine::Ref<engine::Label> Level;
	engine::Ref<engine::SceneObject> Border; // while it is not selected
	engine::Ref<engine::Label> RarityName;
	engine::Ref<engine::Image> StripeImage;
	engine::Ref<engine::Image> IconRarityImage;

	bool IsNotOwned = false;
	std::string _iconImageUrl;
	bool _loadIcon = false; // as soon as it can be seen
	engine::Ref<engine::RawImage> _icon;
	SpriteLoader::RequestHolder m_RequestHolder;

private:
	engine::Task LoadWithFx();
	void OnIconLoaded();

	std::shared_ptr<engine::Material> InvertMaterial;       // of what he doesn't own
	std::shared_ptr<engine::Material> GlitchMaterial;       // while a picture appears
	std::shared_ptr<engine::Material> GlitchInvertMaterial; // the same of what he doesn't own
};
