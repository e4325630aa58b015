#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiLoadoutBuildItem> BUILD_ITEM("UiLoadoutBuildItem");
const engine::Registration<UiLoadoutCharacterButton> CHARACTER_BUTTON("UiLoadoutCharacterButton");
const engine::Registration<UiLoadoutStatsItem> STATS_ITEM("UiLoadoutStatsItem");

} // namespace

// --- A slot of a build ---

void UiLoadoutBuildItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("ItemCategory", &UiLoadoutBuildItem::ItemCategory);
	outType.Field("Level", &UiLoadoutBuildItem::Level);
	outType.Field("Icon", &UiLoadoutBuildItem::Icon);
	outType.Field("Background", &UiLoadoutBuildItem::Background);
	outType.Field("Highlighted", &UiLoadoutBuildItem::Highlighted);
	outType.Field("Corners", &UiLoadoutBuildItem::Corners);
	outType.Operation("OnClicked", &UiLoadoutBuildItem::OnClicked);
}

void UiLoadoutBuildItem::LoadPicture(const std::string& inPath, bool inShowsWhenLoaded)
{
	std::function<void()> onLoaded;
	if (inShowsWhenLoaded)
	{
		Icon->SetColor(GlobalStrings::ColorTransparent);
		onLoaded = [self = engine::Ref(this)] {
			if (self)
			{
				self->OnIconLoaded();
			}
		};
	}
	StartTask(NewMenus::Utils::LoadItemInternal(Icon, inPath, m_RequestHolder, true, std::move(onLoaded)));
}

void UiLoadoutBuildItem::ShowLevel(const std::string& inItemId)
{
	if (Level)
	{
		const InventoryItem* owned = PfPlayerData::TokensInventory.Find(inItemId);
		Level->SetText(std::to_string(owned != nullptr ? owned->Level : 1));
	}
}

void UiLoadoutBuildItem::SetupItem(const TokenDataPtr& inToken, int inToggleId, OnClick inOnClick)
{
	if (inToken == nullptr)
	{
		engine::Log::Error("Load item failer!");
		return;
	}
	LoadPicture(inToken->Token->ItemImageUrl, true);
	_itemId = inToken->Token->ItemId;
	ShowLevel(_itemId);
	Group = inToken->Group;
	_toggleId = inToggleId;
	_onClick = std::move(inOnClick);
}

void UiLoadoutBuildItem::SetupItemAsPose(int inPoseId, int inToggleId, OnClick inOnClick)
{
	LoadPicture(NewMenus::Utils::GetPoseIconPath(inPoseId), true);
	Group = ::Group::Both;
	_itemId = std::to_string(inPoseId);
	_toggleId = inToggleId;
	_onClick = std::move(inOnClick);
}

void UiLoadoutBuildItem::UpdateItem(const TokenData& inToken)
{
	LoadPicture(inToken.Token->ItemImageUrl, false);
	_itemId = inToken.Token->ItemId;
	ShowLevel(_itemId);
	Group = inToken.Group;
}

void UiLoadoutBuildItem::UpdatePose(int inPoseId)
{
	LoadPicture(NewMenus::Utils::GetPoseIconPath(inPoseId), false);
	_itemId = std::to_string(inPoseId);
}

void UiLoadoutBuildItem::OnIconLoaded()
{
	Icon->SetColor(GlobalStrings::WhiteFull);
}

void UiLoadoutBuildItem::SetSelected(bool inIsSelected)
{
	_isSelected = inIsSelected;
	Background->SetColor(inIsSelected ? GlobalStrings::BackgroundCommonBlue : GlobalStrings::BackgroundBlack);
	Highlighted->SetActive(inIsSelected);
	Corners->SetActive(!inIsSelected);
}

void UiLoadoutBuildItem::OnClicked()
{
	if (!UiManager::AreClicksDisabled() && !_isSelected && _onClick)
	{
		UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
		_onClick(_toggleId);
	}
}

// --- A character ---

void UiLoadoutCharacterButton::Describe(engine::TypeDescription& outType)
{
	outType.Field("Name", &UiLoadoutCharacterButton::Name);
	outType.Field("Status", &UiLoadoutCharacterButton::Status);
	outType.Field("CharacterIcon", &UiLoadoutCharacterButton::CharacterIcon);
	outType.Field("InvertMaterial", &UiLoadoutCharacterButton::InvertMaterial);
	outType.Field("Button", &UiLoadoutCharacterButton::Button);
	outType.Operation("OnClicked", &UiLoadoutCharacterButton::OnClicked);
}

void UiLoadoutCharacterButton::LoadItem(const TokenDataPtr& inToken, OnClick inOnClick)
{
	if (inToken == nullptr)
	{
		engine::Log::Error("Load item failer!");
		return;
	}
	constexpr engine::Color GREY{0.62f, 0.62f, 0.62f, 1.0f};
	constexpr engine::Color RED{1.0f, 0.42f, 0.4f, 1.0f}; // readable on a dark background
	StartTask(NewMenus::Utils::LoadItemInternal(CharacterIcon,
	                                            GlobalStrings::LoadoutCharacterLocation + inToken->ItemID,
	                                            m_RequestHolder, false, {}, AssetBundlePriority::ImportantTextures));
	_itemId = inToken->Token->ItemId;
	_onClick = std::move(inOnClick);
	const LoadoutBuildData* build = PfPlayerData::LoadoutBuilds.Find(_itemId);
	const bool isOwned = build != nullptr && PfPlayerData::TokensInventory.Contains(_itemId);
	Name->SetText(NewMenus::Utils::StrItemName(_itemId));
	Name->SetColor(isOwned ? GlobalStrings::WhiteFull : GREY);
	Status->SetColor(isOwned ? GlobalStrings::WhiteFull : RED);
	Status->SetText(isOwned ? GetText(GlobalStrings::StrPower) + " " +
	                              std::to_string(PfPlayerData::GetTotalPowerFromBuild(*build))
	                        : GetText(GlobalStrings::StrLocked));
	CharacterIcon->SetMaterial(isOwned ? nullptr : InvertMaterial);
	Button->SetInteractable(true);
}

void UiLoadoutCharacterButton::OnClicked()
{
	if (!UiManager::AreClicksDisabled() && _onClick)
	{
		UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
		_onClick(_itemId);
	}
}

engine::Task UiLoadoutCharacterButton::LoadItemInternal(engine::Ref<engine::RawImage> outImage, std::string inPath)
{
	co_await engine::NextFrame();
	std::shared_ptr<engine::Texture> texture = engine::Resources::Load<engine::Texture>(inPath);
	if (texture == nullptr)
	{
		engine::Log::Error("Failed to load Sprite: {}", inPath);
	}
	if (outImage)
	{
		outImage->SetTexture(std::move(texture));
	}
}

// --- A row of stats ---

void UiLoadoutStatsItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Title", &UiLoadoutStatsItem::Title);
	outType.Field("Number", &UiLoadoutStatsItem::Number);
	outType.Field("Bg", &UiLoadoutStatsItem::Bg);
	outType.Field("Gray", &UiLoadoutStatsItem::Gray);
}

void UiLoadoutStatsItem::Set(const std::string& inTitle, const std::string& inNumber, int inIndex, bool inIsGray)
{
	Title->SetText(inTitle);
	Number->SetText(inNumber);
	Bg->SetActive(inIndex % 2 == 1);
	if (inIsGray)
	{
		Bg->GetComponent<engine::Image>()->SetColor(Gray);
	}
}

void UiLoadoutStatsItem::ReserveRight(float inWidth)
{
	engine::UiRect& number = engine::UiRect::Get(Number->Holder());
	engine::UiRect& title = engine::UiRect::Get(Title->Holder());
	number.SetAnchoredPosition({-inWidth, number.AnchoredPosition().Y});
	title.SetOffsetMax({-inWidth - number.Size().X, title.OffsetMax().Y});
}
