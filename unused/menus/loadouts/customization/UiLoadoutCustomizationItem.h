/*
 * Declares a menu slot that keeps the ID of its item, its selection state and a callback for
 * clicks.
 */
#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>

namespace engine
{
class Image;
class RawImage;
} // namespace engine

// A slot that shows the images of both its item and its skin.
class UiLoadoutCustomizationItem final : public engine::Component
{
public:
	using OnClick = std::function<void(int)>;

	::Category ItemCategory = ::Category::Primary;
	::Group Group = ::Group::Both;

	const std::string& ItemId() const { return _itemId; }
	void SetupItem(const TokenDataPtr& inToken, int inSkinId, int inToggleId, OnClick inOnClick);
	// Replaces only the item's image, group and ID; the skin image, callback and toggle ID stay.
	void UpdateItem(const TokenData& inToken);
	void SetSelected(bool inIsSelected);
	void OnClicked();

	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::RawImage> ItemIcon;
	engine::Ref<engine::RawImage> SkinIcon;
	engine::Ref<engine::Image> Background;
	engine::Ref<engine::SceneObject> Highlighted;
	engine::Ref<engine::SceneObject> Corners;
	// Empty until the first token is applied.
	std::string _itemId;
	bool _isSelected = false;
	// Chosen by the caller of SetupItem and passed back unchanged, so one callback can serve
	// several slots.
	int _toggleId = 0;
	OnClick _onClick;
	SpriteLoader::RequestHolder m_RequestHolder;
	// Separate from the item's holder, so that loading one image doesn't replace the request of
	// the other.
	SpriteLoader::RequestHolder m_SkinRequestHolder;
};
