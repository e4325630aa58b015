#pragma once

#include "engine/core/Task.h"
#include "engine/core/Template.h"
#include "engine/maths/Vector.h"
#include "engine/ui/Pointer.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>
#include <vector>

namespace engine
{
class Image;
class Label;
class RawImage;
class ScrollView;
} // namespace engine

// A skin, a pose or a mask in the selection strip.
class UiSkinSelectionItem final : public engine::Component
{
public:
	using OnSelection = std::function<void(const std::string&, int)>;

	std::string ItemId; // same format as in UiLoadoutGridItemNew

	void SetSkin(const TokenData& inToken, OnSelection inOnClick);
	void SetSelected(bool inIsSelected);
	void OnClicked();

	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> ItemName;
	engine::Ref<engine::RawImage> Icon;
	engine::Ref<engine::SceneObject> Border;
	engine::Ref<engine::Image> StripImage;
	engine::Vector2 _maskRect{198.0f, 158.0f};
	engine::Vector2 _poseRect{105.0f, 150.0f};
	int _skinId = 0;
	OnSelection _onClick;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// The selection strip: marks the selected entry and calls the callback for a new one.
class UiSkinSelectionList final : public engine::Component, public engine::ClickTarget
{
public:
	using OnSelection = UiSkinSelectionItem::OnSelection;
	using TokenList = std::vector<TokenDataPtr>;

	// ItemId of the selected entry.
	std::string CurrentSelection;

	// The callback gets an item's ID and a skin's number, a character's ID and a pose's number, or a mask's ID and 0.
	// With inSetSkinOnLoad, it is also called for the initial selection.
	void LoadItemList(const std::string& inEquippedItem, TokenList inItems, OnSelection inOnSelection,
	                  bool inSetSkinOnLoad);
	void OnItemSelected(const std::string& inSelectedItem, int inSkinId);
	void Close();
	// Deselects the cell of the grid from which the strip was opened.
	void ScrollAreaClicked();
	void HandlePointerClick(const engine::PointerEvent&) override { ScrollAreaClicked(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Load();
	engine::Task SetScroll();
	void Fill();
	void ClearContainer();

	engine::Template TemplateItem;
	engine::Ref<engine::SceneObject> Container;
	engine::Ref<engine::ScrollView> Scroll;
	TokenList _itemsList;
	std::vector<engine::Ref<UiSkinSelectionItem>> _selectableItems;
	OnSelection _onSelection;
	bool _isLoaded = false;
	bool _isSkin = true;
	bool _setSkinOnLoad = false;
	std::string _itemBase;
};

// A portrait outlined in the colour of its side. UiCharacterIconList is a row of them.
class UiCharacterIconItem final : public engine::Component
{
public:
	void LoadIcon(const TokenDataPtr& inToken);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::RawImage> Icon;
	engine::Ref<engine::Image> Outline;
};

class UiCharacterIconList final : public engine::Component
{
public:
	void LoadCharacters(const std::vector<TokenDataPtr>& inTokens);
	float ContainerHeight() const;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> Container;
	engine::Template iconTemplate;
};
