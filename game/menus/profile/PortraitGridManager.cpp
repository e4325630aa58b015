#include "game/menus/profile/PortraitGridManager.h"

#include "engine/core/Fields.h"
#include "engine/core/LoadThrottle.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/shell/MenuAudioManager.h"
#include "game/menus/widgets/UiTools.h"

using engine::UiManager;

namespace
{

const engine::Registration<PortraitGridManager> PORTRAIT_GRID_MANAGER("PortraitGridManager");
const engine::Registration<UiGridPortraitItem> GRID_PORTRAIT_ITEM("UiGridPortraitItem");
const engine::Registration<UiGridPortraitItemMenu> GRID_PORTRAIT_ITEM_MENU("UiGridPortraitItemMenu");

} // namespace

// --- One portrait ---

void UiGridPortraitItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Icon", &UiGridPortraitItem::m_Icon);
	outType.Field("m_EquippedBorder", &UiGridPortraitItem::m_EquippedBorder);
	outType.Field("m_Lock", &UiGridPortraitItem::m_Lock);
	outType.Operation("IsClicked", &UiGridPortraitItem::IsClicked);
}

void UiGridPortraitItem::SetItem(bool inIsEquipped, int inSpriteIndex, bool inIsDisabled)
{
	m_IsDisabled = inIsDisabled;
	m_SpriteIndex = inSpriteIndex;
	AssetBundlesManager::Instance().StartTask(
	    SpriteLoader::LoadPlayerIconSprite(m_Icon, m_RequestHolder, inSpriteIndex, AssetBundlePriority::PlayerFPV));
	if (!inIsDisabled)
	{
		m_Icon->SetMaterial(nullptr);
	}
	m_Lock->SetActive(inIsDisabled);
	m_EquippedBorder->SetActive(inIsEquipped);
}

void UiGridPortraitItem::SetEquipped(bool inIsEquipped)
{
	m_EquippedBorder->SetActive(inIsEquipped);
	// Called for all portraits in one frame. The few audio sources keep the sounds from adding up.
	MenuAudioManager::Instance()->PlaySoundEffect(GlobalStrings::SoundMenuEnter);
}

void UiGridPortraitItem::IsClicked()
{
	if (UiManager::AreClicksDisabled() || m_IsDisabled || m_EquippedBorder->IsActive())
	{
		return;
	}
	UiGridPortraitItemMenu::SetSelectedItem(this);
	UiManager::PlaySound(GlobalStrings::SoundSelectionNext);
}

engine::Task UiGridPortraitItem::LoadItemInternal(engine::Ref<engine::Image> outImage, int inSpriteIndex)
{
	constexpr double LONGEST = 10.0;
	std::string path = SpriteLoader::GetPlayerIconPath(inSpriteIndex);
	DataParsing::Replace(path, "-", "/");
	outImage->SetColor({1.0f, 1.0f, 1.0f, 0.0f});
	engine::ResourceRequest<engine::Sprite> loading(path, engine::LoadPriority::Normal);
	const double deadline = engine::Time::Now() + LONGEST;
	while (!loading.IsDone() && engine::Time::Now() < deadline)
	{
		co_await engine::NextFrame();
	}
	const std::shared_ptr<engine::Sprite> sprite = loading.Asset();
	if (sprite == nullptr)
	{
		engine::Log::Error("Failed to load Sprite: " + path);
	}
	if (outImage)
	{
		outImage->SetSprite(sprite);
		outImage->SetColor({});
	}
}

// --- The overlay ---

void UiGridPortraitItemMenu::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("MenuFull", &UiGridPortraitItemMenu::MenuFull);
	outType.Operation("CancelPressed", &UiGridPortraitItemMenu::CancelPressed);
}

void UiGridPortraitItemMenu::SetSelectedItem(UiGridPortraitItem* inItem)
{
	if (_selectedItem)
	{
		_selectedItem->ShowBorder(false);
	}
	if (inItem != nullptr)
	{
		inItem->ShowBorder(true);
	}
	_selectedItem = inItem;
}

void UiGridPortraitItemMenu::HandleEnabled()
{
	SetSelectedItem(nullptr);
	_oldSelectedIndex = -1;
}

void UiGridPortraitItemMenu::HandleDisabled()
{
	SetSelectedItem(nullptr);
	StopScrolling();
}

void UiGridPortraitItemMenu::HandleLateUpdate()
{
	if (!_selectedItem)
	{
		MenuFull->SetActive(false);
		return;
	}
	const engine::SceneObject& item = _selectedItem->Holder();
	if (!MenuFull->IsActive() || item.SiblingIndex() != _oldSelectedIndex)
	{
		MenuFull->SetActive(!_selectedItem->IsDisabled());
		GoTo(item);
	}
	Holder().SetPosition(item.Position());
	_oldSelectedIndex = item.SiblingIndex();
}

// --- The page ---

void PortraitGridManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ScrollContentTrans", &PortraitGridManager::m_ScrollContentTrans);
	outType.Field("m_UiGridPortraitItem", &PortraitGridManager::m_UiGridPortraitItem);
	outType.Operation("UseSelectedPortraitItem", &PortraitGridManager::UseSelectedPortraitItem);
	outType.Operation("TouchVoid", &PortraitGridManager::TouchVoid);
}

void PortraitGridManager::Fill()
{
	PortraitsAddRange(17, 21);
	PortraitsAddRange(5, 9);
}

void PortraitGridManager::PortraitsAddRange(int inStart, int inEnd)
{
	for (int i = inStart; i < inEnd; ++i)
	{
		auto* item = m_UiGridPortraitItem.Instantiate(m_ScrollContentTrans.Get())->GetComponent<UiGridPortraitItem>();
		item->Holder().SetName("Portrait" + std::to_string(i));
		item->SetItem(i == PfPlayerData::PlayerIconIndex, i, false);
		m_UiGridPortraitItems.emplace_back(item);
	}
}

void PortraitGridManager::UseSelectedPortraitItem()
{
	UiGridPortraitItem* chosen = UiGridPortraitItemMenu::SelectedItem();
	if (chosen == nullptr)
	{
		return;
	}
	for (const engine::Ref<UiGridPortraitItem>& item : m_UiGridPortraitItems)
	{
		item->SetEquipped(false);
	}
	chosen->SetEquipped(true);
	PfPlayerData::SavePlayerIcon(chosen->SpriteIndex());
	UiGridPortraitItemMenu::SetSelectedItem(nullptr);
}

void PortraitGridManager::ClearGrid()
{
	m_UiGridPortraitItems.clear();
	if (m_ScrollContentTrans)
	{
		Ui::Common::UiTools::EmptyList(*m_ScrollContentTrans);
	}
}
