/*
 * Fills one cell of the dialog's grid from an ItemInfo and turns its button clicks into events
 * that carry the cell itself. SetItem writes the texts, switches the parts on or off, applies the
 * side and locked looks, and then starts loading the icon without waiting for it. SetEquipped and
 * SetChoosed change only the look and the selected flag, so they can be called on a filled cell at
 * will. HandleEnabled connects the buttons, and HandleDisabled undoes that and gives up the icon.
 */
#include "unused/menus/loadouts/panel/ConfigItem.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/assets/bundles/AssetBundlesManager.h"
#include "game/defs/match/MultiplayerDefs.h"

namespace Ui
{

namespace
{

const engine::Registration<ConfigItem> CONFIG_ITEM_REGISTRATION("ConfigItem");

constexpr engine::Color EQUIPPED_COLOR{0.0f, 89.0f / 255.0f, 132.0f / 255.0f, 192.0f / 255.0f};
constexpr engine::Color OTHER_COLOR{0.0f, 0.0f, 0.0f, 1.0f};
constexpr float DIM_ALPHA = 0.25f;

// Ignores nullptr: not every cell has the object.
void SetActive(const engine::Ref<engine::SceneObject>& outObject, bool inIsActive)
{
	if (outObject)
	{
		outObject->SetActive(inIsActive);
	}
}

} // namespace

void ConfigItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_NegativeMaterial", &ConfigItem::m_NegativeMaterial);
	outType.Field("m_Root", &ConfigItem::m_Root);
	outType.Field("m_EquippedBG", &ConfigItem::m_EquippedBG);
	outType.Field("m_Equipped", &ConfigItem::m_Equipped);
	outType.Field("m_EquippedTextTop", &ConfigItem::m_EquippedTextTop);
	outType.Field("m_EquippedTextBottom", &ConfigItem::m_EquippedTextBottom);
	outType.Field("m_NameBGImage", &ConfigItem::m_NameBGImage);
	outType.Field("m_Item", &ConfigItem::m_Item);
	outType.Field("m_ItemInfo", &ConfigItem::m_ItemInfo);
	outType.Field("m_ItemIcon", &ConfigItem::m_ItemIcon);
	outType.Field("m_ItemNameText", &ConfigItem::m_ItemNameText);
	outType.Field("m_ItemLevelText", &ConfigItem::m_ItemLevelText);
	outType.Field("m_CadencyText", &ConfigItem::m_CadencyText);
	outType.Field("m_MagazineText", &ConfigItem::m_MagazineText);
	outType.Field("m_CopIcon", &ConfigItem::m_CopIcon);
	outType.Field("m_HeisterIcon", &ConfigItem::m_HeisterIcon);
	outType.Field("m_Empty", &ConfigItem::m_Empty);
	outType.Field("m_Choosed", &ConfigItem::m_Choosed);
	outType.Field("m_HideWhenChoosed", &ConfigItem::m_HideWhenChoosed);
	outType.Field("m_ItemButton", &ConfigItem::m_ItemButton);
	outType.Field("m_InfoButton", &ConfigItem::m_InfoButton);
	outType.Field("m_UseButton", &ConfigItem::m_UseButton);
}

void ConfigItem::HandleEnabled()
{
	// The inner lambda refers to the event member itself, not to the parameter of this helper, so
	// it stays valid after HandleEnabled returns for as long as the cell exists.
	const auto connect = [this](const engine::Ref<engine::Button>& inButton, engine::Event<ConfigItem&>& outEvent) {
		if (inButton)
		{
			inButton->OnClicked.Add([this, &outEvent] { outEvent(*this); });
		}
	};
	connect(m_ItemButton, OnItemClicked);
	connect(m_InfoButton, OnInfoClicked);
	connect(m_UseButton, OnUseClicked);
}

void ConfigItem::HandleDisabled()
{
	// Without clearing, enabling the cell again would add a second handler and one click would
	// raise the event twice. Clear also drops handlers that others added to these buttons.
	for (const engine::Ref<engine::Button>& button : {m_ItemButton, m_InfoButton, m_UseButton})
	{
		if (button)
		{
			button->OnClicked.Clear();
		}
	}
	// The image lets go of its texture before the request that loaded it is given up.
	if (m_ItemIcon)
	{
		m_ItemIcon->SetTexture(nullptr);
	}
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

// The name and the unlocked flag are stored first, because SetLocked and the icon load below read
// the members.
void ConfigItem::SetItem(const LoadoutItemSelection::ItemInfo& inInfo, SpriteLoader::ItemType inType)
{
	m_ItemName = inInfo.m_ItemID;
	m_IsUnlocked = inInfo.m_IsUnlocked;
	m_ItemNameText->SetText(inInfo.m_ItemShowName);
	m_Empty->SetActive(false);
	m_Item->SetActive(true);
	m_Root->SetActive(true);
	m_ItemLevelText->Holder().SetActive(inInfo.m_ShowLevel);
	m_CadencyText->SetText(std::to_string(inInfo.m_Cadency));
	// A magazine of 30 with a maximum of 150 reads "30/150".
	m_MagazineText->SetText(std::to_string(inInfo.m_MagazineCapacity) + "/" + std::to_string(inInfo.m_MaxAmmoCapacity));
	m_ItemInfo->SetActive(inInfo.m_ShowInfo);
	// Exactly one of the two texts is active: the top one when the item shows its info, otherwise
	// the bottom one.
	m_EquippedTextTop->SetActive(inInfo.m_ShowInfo);
	m_EquippedTextBottom->SetActive(!inInfo.m_ShowInfo);
	SetSide(inInfo);
	SetLocked();
	StartTask(SpriteLoader::LoadItem(m_ItemIcon, inType, m_ItemName, m_RequestHolder, AssetBundlePriority::PlayerFPV));
}

// With m_ShowSide unset, or with a side other than these two, both icons are hidden.
void ConfigItem::SetSide(const LoadoutItemSelection::ItemInfo& inInfo)
{
	const auto isOf = [&inInfo](MultiplayerDefs::Side inSide) { return inInfo.m_ShowSide && inInfo.m_Side == inSide; };
	SetActive(m_HeisterIcon, isOf(MultiplayerDefs::Side::SideRed));
	SetActive(m_CopIcon, isOf(MultiplayerDefs::Side::SideBlue));
}

// Applies the locked look but does not take it back. That is enough because ShowItems creates new
// cells for each list.
void ConfigItem::SetLocked()
{
	if (m_IsUnlocked)
	{
		return;
	}
	m_ItemIcon->SetMaterial(m_NegativeMaterial);
	if (m_UseButton)
	{
		m_UseButton->SetInteractable(false);
	}
}

void ConfigItem::SetEquipped(bool inIsEquipped)
{
	m_EquippedBG->SetActive(inIsEquipped);
	m_Equipped->SetActive(inIsEquipped);
	m_NameBGImage->SetColor(inIsEquipped ? EQUIPPED_COLOR : OTHER_COLOR);
}

void ConfigItem::SetChoosed(bool inIsChosen)
{
	m_IsSelected = inIsChosen;
	m_Choosed->SetActive(inIsChosen);
	// These objects are the opposite of m_Choosed: they show while the cell is not selected. The
	// entries are used without a null check.
	for (const engine::Ref<engine::SceneObject>& object : m_HideWhenChoosed)
	{
		object->SetActive(!inIsChosen);
	}
}

void ConfigItem::SetItemNameAlpha(bool inIsClear)
{
	// Starts from the label's present colour so that only the opacity changes, to 1 or to
	// DIM_ALPHA.
	engine::Color color = m_ItemNameText->Color();
	color.A = inIsClear ? 1.0f : DIM_ALPHA;
	m_ItemNameText->SetColor(color);
}

} // namespace Ui
