#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <string>

namespace engine
{
class CanvasGroup;
class Image;
class Label;
class RawImage;
} // namespace engine

// Card from an opened safe. The cards appear one after another.
class UiSafeRewardCard final : public engine::Component
{
public:
	void LoadCard(const std::string& inItemId, int inQuantity, bool inDoAnim, bool inIsNew);

	void HandleUpdate() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void Appear(bool inIsNew);
	void LoadImages();
	const engine::Ref<engine::RawImage>& Icon() const;

	engine::Ref<engine::Image> CardImage;
	engine::Ref<engine::RawImage> IconSecondary;
	engine::Ref<engine::RawImage> IconPrimary;
	engine::Ref<engine::RawImage> IconGeneric;
	engine::Ref<engine::Label> Quantity;
	engine::Ref<engine::SceneObject> BaseTranform;
	engine::Ref<engine::CanvasGroup> BaseCanvas;
	engine::Ref<engine::Label> ItemName;
	engine::Ref<engine::Label> ItemCategory;
	TokenDataPtr _itemToken;
	bool _ImageLoaded = true; // nothing to load before `LoadCard`
	engine::Ref<engine::SceneObject> NewCard;
	SpriteLoader::RequestHolder m_RequestHolder;
};
