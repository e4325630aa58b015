#include "game/menus/loadouts/customization/UiSkinSelection.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiRect.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"
#include "game/menus/widgets/UiTools.h"

namespace
{

const engine::Registration<UiSkinSelectionItem> SKIN_SELECTION_ITEM("UiSkinSelectionItem");
const engine::Registration<UiSkinSelectionList> SKIN_SELECTION_LIST("UiSkinSelectionList");
const engine::Registration<UiCharacterIconItem> CHARACTER_ICON_ITEM("UiCharacterIconItem");
const engine::Registration<UiCharacterIconList> CHARACTER_ICON_LIST("UiCharacterIconList");

bool IsSkin(const TokenData& inToken)
{
	return inToken.Category != Category::Mask && inToken.Category != Category::Character;
}

// The number of a skin or pose; 0 for a mask.
int NumberOf(const TokenData& inToken)
{
	if (inToken.Category == Category::Mask)
	{
		return 0;
	}
	return std::stoi(IsSkin(inToken) ? inToken.ItemID.substr(inToken.Token->ItemId.size()) : inToken.ItemID);
}

} // namespace

// --- An entry ---

void UiSkinSelectionItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("ItemName", &UiSkinSelectionItem::ItemName);
	outType.Field("Icon", &UiSkinSelectionItem::Icon);
	outType.Field("Border", &UiSkinSelectionItem::Border);
	outType.Field("StripImage", &UiSkinSelectionItem::StripImage);
	outType.Field("_maskRect", &UiSkinSelectionItem::_maskRect);
	outType.Field("_poseRect", &UiSkinSelectionItem::_poseRect);
	outType.Operation("OnClicked", &UiSkinSelectionItem::OnClicked);
}

void UiSkinSelectionItem::SetSkin(const TokenData& inToken, OnSelection inOnClick)
{
	const std::string& item = inToken.Token->ItemId;
	const bool isMask = inToken.Category == Category::Mask;
	_onClick = std::move(inOnClick);
	_skinId = NumberOf(inToken);
	ItemId = isMask ? item : inToken.ItemID;
	ItemName->SetText(isMask            ? NewMenus::Utils::StrItemName(item)
	                  : IsSkin(inToken) ? NewMenus::Utils::GetSkinName(item, _skinId)
	                                    : NewMenus::Utils::StrPoseName(ItemId));
	StripImage->SetEnabled(IsSkin(inToken));
	if (IsSkin(inToken) && GlobalAssets::Instance() != nullptr)
	{
		StripImage->SetSprite(GlobalAssets::Instance()->GetStripe(inToken.Rarity));
	}
	else if (!IsSkin(inToken))
	{
		Icon->Area().SetSize(isMask ? _maskRect : _poseRect);
	}
	StartTask(NewMenus::Utils::LoadSkinIcon(Icon, inToken.Token->ItemImageUrl, m_RequestHolder, IsSkin(inToken)));
}

void UiSkinSelectionItem::SetSelected(bool inIsSelected)
{
	Border->SetActive(inIsSelected);
}

void UiSkinSelectionItem::OnClicked()
{
	if (_onClick)
	{
		_onClick(ItemId, _skinId);
	}
	SetSelected(true);
}

// --- The strip ---

void UiSkinSelectionList::Describe(engine::TypeDescription& outType)
{
	outType.Field("TemplateItem", &UiSkinSelectionList::TemplateItem);
	outType.Field("Container", &UiSkinSelectionList::Container);
	outType.Field("Scroll", &UiSkinSelectionList::Scroll);
	outType.Operation("ScrollAreaClicked", &UiSkinSelectionList::ScrollAreaClicked);
}

void UiSkinSelectionList::LoadItemList(const std::string& inEquippedItem, TokenList inItems, OnSelection inOnSelection,
                                       bool inSetSkinOnLoad)
{
	_itemsList = std::move(inItems);
	_onSelection = std::move(inOnSelection);
	_setSkinOnLoad = inSetSkinOnLoad;
	CurrentSelection = inEquippedItem;
	StartTask(Load());
}

engine::Task UiSkinSelectionList::Load()
{
	co_await engine::EndOfFrame();
	Fill();
	StartTask(SetScroll());
	int skin = 0;
	for (const TokenDataPtr& token : _itemsList)
	{
		_isSkin = IsSkin(*token);
		if (token->ItemID == CurrentSelection)
		{
			_itemBase = token->Token->ItemId;
			skin = token->Category == Category::Mask ? skin : NumberOf(*token);
		}
	}
	OnItemSelected(CurrentSelection, skin);
	_isLoaded = true;
}

void UiSkinSelectionList::ClearContainer()
{
	_selectableItems.clear();
	Ui::Common::UiTools::EmptyList(*Container);
}

void UiSkinSelectionList::Fill()
{
	ClearContainer();
	for (const TokenDataPtr& token : _itemsList)
	{
		auto* item = TemplateItem.Instantiate(Container.Get())->GetComponent<UiSkinSelectionItem>();
		item->SetSkin(*token, [this](const std::string& inId, int inSkin) { OnItemSelected(inId, inSkin); });
		_selectableItems.emplace_back(item);
	}
}

engine::Task UiSkinSelectionList::SetScroll()
{
	co_await engine::EndOfFrame();
	engine::UiRect& content = *Scroll->Content();
	Scroll->SetEnabled(content.Size().X > engine::UiRect::Get(Scroll->Holder()).Size().X);
	content.SetAnchoredPosition({});
}

void UiSkinSelectionList::OnItemSelected(const std::string& inSelectedItem, int inSkinId)
{
	for (const engine::Ref<UiSkinSelectionItem>& item : _selectableItems)
	{
		if (item)
		{
			item->SetSelected(item->ItemId == inSelectedItem);
		}
	}
	if (CurrentSelection == inSelectedItem && _isLoaded)
	{
		return;
	}
	CurrentSelection = inSelectedItem;
	if ((!_setSkinOnLoad && !_isLoaded) || !_onSelection)
	{
		return;
	}
	const bool isPose = !_itemsList.empty() && _itemsList.front()->Category == Category::Character;
	_onSelection(_isSkin || isPose ? _itemBase : inSelectedItem, inSkinId);
}

void UiSkinSelectionList::Close()
{
	_isLoaded = false;
	ClearContainer();
	_itemsList.clear();
	_onSelection = {};
	Holder().SetActive(false);
}

void UiSkinSelectionList::ScrollAreaClicked()
{
	UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
}

// --- Portraits ---

void UiCharacterIconItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Icon", &UiCharacterIconItem::Icon);
	outType.Field("Outline", &UiCharacterIconItem::Outline);
}

void UiCharacterIconItem::LoadIcon(const TokenDataPtr& inToken)
{
	if (inToken == nullptr)
	{
		engine::Log::Error("Load item failer!");
		return;
	}
	const std::string path = "Gui/Loadout/Character/loadouts_" + inToken->ItemID;
	std::shared_ptr<engine::Texture> texture = engine::Resources::Load<engine::Texture>(path);
	if (texture == nullptr)
	{
		engine::Log::Error("Failed to load Sprite: {}", path);
	}
	Icon->SetTexture(std::move(texture));
	Outline->SetColor(inToken->Group == Group::Heister ? GlobalStrings::HeisterColor : GlobalStrings::CopColor);
}

void UiCharacterIconList::Describe(engine::TypeDescription& outType)
{
	outType.Field("Container", &UiCharacterIconList::Container);
	outType.Field("iconTemplate", &UiCharacterIconList::iconTemplate);
}

void UiCharacterIconList::LoadCharacters(const std::vector<TokenDataPtr>& inTokens)
{
	for (const TokenDataPtr& token : inTokens)
	{
		iconTemplate.Instantiate(Container.Get())->GetComponent<UiCharacterIconItem>()->LoadIcon(token);
	}
}

float UiCharacterIconList::ContainerHeight() const
{
	return engine::UiRect::Get(*Container).Size().Y;
}
