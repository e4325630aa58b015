/*
 * Runs a loadout slot and the button that opens the same dialog for browsing. A slot shows an
 * item's image and name, loads its 3D model through MenuModels, and on a click loads the dialog's
 * scene, waits for the reply frame by frame and shows the chosen item. The current item, character
 * and side filter are kept in members, which the model load reads when it really starts.
 * InventoryButton loads the same scene but passes no callback, so it gets no reply.
 */
#include "unused/menus/loadouts/panel/LoadoutItem.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/assets/bundles/AssetBundlesManager.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/bodies/Motions.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/menus/loadouts/turntable/PreviewLoadLock.h"
#include "game/menus/startup/LevelLoaderData.h"
#include "unused/menus/loadouts/panel/LoadoutItemSelection.h"

using engine::Log;
using engine::UiManager;
using SpriteLoader::ItemType;

namespace
{

const engine::Registration<InventoryButton> INVENTORY_BUTTON_REGISTRATION("InventoryButton");

// HandleSelection stays alive this long after the reply, since its end unloads the dialog's scene.
constexpr double SECONDS_TO_CLOSE = 0.7;

template <class Id>
std::string NameFor(const std::string& inItem)
{
	// An unknown name is logged and shown as it is, so the label still gets a text.
	if (const std::optional<Id> id = engine::EnumFromName<Id>(inItem))
	{
		return GetName(*id);
	}
	Log::Error("'{}' is not a {}", inItem, engine::EnumTypeName<Id>());
	return inItem;
}

// RAII: unloads the dialog's scene when the caller is done with it.
class ScopedDialogScene
{
public:
	ScopedDialogScene() = default;
	~ScopedDialogScene()
	{
		// Runs however the coroutine that owns the object ends, whether by reaching its end, by an
		// exception or by its frame being destroyed.
		engine::Scenes::Unload(LevelLoaderData::NameOf(LevelLoaderData::Levels::LoadoutItemSelection));
	}
	ScopedDialogScene(const ScopedDialogScene&) = delete;
	ScopedDialogScene& operator=(const ScopedDialogScene&) = delete;
};

} // namespace

namespace Ui::Loadout
{

namespace
{

const engine::Registration<LoadoutItem> LOADOUT_ITEM_REGISTRATION("LoadoutItem");

// Hides the screens while the dialog is open. They stay active, because the task that waits for the result belongs to
// them.
void ShowScreens(bool inIsShown)
{
	for (const char* name : {"Loadout", "MainMenuBar"})
	{
		if (inIsShown)
		{
			UiManager::Show(name);
		}
		else
		{
			UiManager::Hide(name, false, false);
		}
	}
}

} // namespace

void LoadoutItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Image", &LoadoutItem::m_Image);
	outType.Field("m_NameText", &LoadoutItem::m_NameText);
	outType.Field("m_Type", &LoadoutItem::m_Type);
}

void LoadoutItem::HandleCreated()
{
	// The button is not a field: it is looked up from the image, so the image must lie under a
	// Button. HandleEnabled uses the result without a check.
	m_Button = m_Image->GetComponentInParents<engine::Button>();
	// The object with the Rotator is taken as the spinner. Without one the member stays null,
	// which SetItem allows for.
	if (const auto* rotator = m_Button->GetComponentInChildren<Rotator>(true))
	{
		m_LoadingSceneObject = &rotator->Holder();
	}
}

void LoadoutItem::HandleEnabled()
{
	m_Button->OnClicked.Add(this, &LoadoutItem::OnButtonClicked);
}

void LoadoutItem::HandleDisabled()
{
	if (m_Button)
	{
		m_Button->OnClicked.Clear();
	}
	// Gives up the icon request, so a disabled slot does not hold on to it.
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

// --- The item ---

bool LoadoutItem::ShowItem(const std::string& inItem, const std::string& inCharacter)
{
	// Stored before anything else, because LoadModel and the dialog read the member. It stays set
	// even if the character turns out to be unknown and ShowItem returns false.
	m_ActualItem = inItem;
	SetName(inItem);
	StartTask(SpriteLoader::LoadItem(m_Image, m_Type, inItem, m_RequestHolder, AssetBundlePriority::PlayerFPV));
	return SetCharacter(inCharacter);
}

// The strings are taken by value because the coroutine goes on after the caller's arguments may be
// gone.
engine::Task LoadoutItem::SetItem(std::string inItem, bool inIsFirstLoad, std::string inCharacter)
{
	if (!ShowItem(inItem, inCharacter))
	{
		co_return;
	}
	co_await LoadModel(inIsFirstLoad);
	if (m_LoadingSceneObject)
	{
		m_LoadingSceneObject->SetActive(false);
	}
	m_Image->SetEnabled(true);
}

engine::Task LoadoutItem::LoadModel(bool inIsFirstLoad)
{
	const engine::Ref<MenuModels> models = MenuModels::Instance();
	// Parallel loads would take each other's model.
	while (models && models->IsLoading())
	{
		// Both conditions are tested again after each frame, as the models may disappear or finish
		// while this waits.
		co_await engine::NextFrame();
	}
	if (models)
	{
		// The lock lives to the end of this block, so it is held across the wait for the load.
		const PreviewLoadLock lock;
		// The members are read here, after the wait above, so an item chosen in the meantime is
		// the one that gets loaded.
		const engine::TaskHandle loading = models->StartTask(models->LoadItem(
		    m_ActualItem, m_Type, m_SideFilter, inIsFirstLoad, m_PlayerCharacter, nullptr, true, true, 0));
		co_await loading;
	}
}

bool LoadoutItem::SetCharacter(const std::string& inCharacter)
{
	const auto character = engine::EnumFromName<PlayerDefs::PlayerCharacter>(inCharacter);
	// On an unknown name the previous character stays in place.
	if (!character)
	{
		Log::Error("Unknown character '{}' in a build", inCharacter);
		return false;
	}
	m_PlayerCharacter = *character;
	return true;
}

void LoadoutItem::SetName(const std::string& inItem)
{
	// Slots of other types keep their label; SetNameForAll is the method that covers them.
	if (m_Type == ItemType::Character)
	{
		m_NameText->SetText(engine::ToUpper(inItem));
	}
}

void LoadoutItem::SetNameForAll(const std::string& inItem)
{
	switch (m_Type)
	{
	// Characters are named through the mask IDs as well, so a character's name must also exist as
	// a MaskID; otherwise NameFor logs an error and shows the raw name.
	case ItemType::Character:
	case ItemType::Mask:
		m_NameText->SetText(NameFor<MaskDefs::MaskID>(inItem));
		break;
	case ItemType::Armor:
		m_NameText->SetText(NameFor<ArmorDefs::ArmorID>(inItem));
		break;
	case ItemType::PrimaryWeapon:
	case ItemType::SecondaryWeapon:
	case ItemType::Throwable:
		m_NameText->SetText(NameFor<WeaponDefs::WeaponID>(inItem));
		break;
	// Types without a case here, such as Ability, show the ID in upper case.
	default:
		m_NameText->SetText(engine::ToUpper(inItem));
		break;
	}
}

// --- Choosing another item ---

void LoadoutItem::OnButtonClicked()
{
	Log::Information("Clicked: {}", Holder().Name());
	StartTask(HandleSelection());
}

// Works as one visit to the dialog: load the scene, open, wait for the reply, apply it, and unload
// the scene on the way out.
engine::Task LoadoutItem::HandleSelection()
{
	// This test must come before the guard below. Otherwise returning early would unload the scene
	// that another slot's dialog is using.
	if (LoadoutItemSelection::IsLoaded())
	{
		co_return;
	}
	const ScopedDialogScene visit;
	if (MenuModels* models = MenuModels::Instance())
	{
		models->RotateToModel(m_SideFilter);
	}
	ShowScreens(false);
	co_await LoadoutItemSelection::LoadScene();

	struct Reply
	{
		bool IsFinished = false;
		// Canceled is the default, so a scene that closes without a reply leaves the slot as it
		// was.
		LoadoutItemSelection::Result Result = LoadoutItemSelection::Result::Canceled;
		std::string Item{};
	};
	// Shared with the callback, which the dialog stores and which may outlive this coroutine.
	const auto reply = std::make_shared<Reply>();
	LoadoutItemSelection::Instance()->OpenLoadoutSelectionDialog(
	    m_Type, m_SideFilter, m_ActualItem, true,
	    [reply](LoadoutItemSelection::Result inResult, const std::string& inItem) {
		    *reply = {true, inResult, inItem};
	    });
	// Closing the scene ends the wait, too.
	while (!reply->IsFinished && LoadoutItemSelection::Instance() != nullptr)
	{
		co_await engine::NextFrame();
	}
	// The screens come back after a cancelled choice, too.
	ShowScreens(true);
	if (reply->Result == LoadoutItemSelection::Result::Selected)
	{
		const std::string character(engine::EnumName(m_PlayerCharacter));
		// In a Character slot the chosen item is also the character that wears the models. Other
		// slots keep the present character, passed on as its enum name.
		ShowItem(reply->Item, m_Type == ItemType::Character ? reply->Item : character);
		// Raised after ShowItem, so handlers that ask for ActualItem already get the new item.
		OnItemChanged();
		// Started without waiting, so a slow model does not delay the closing of the dialog.
		StartTask(LoadModel(false));
	}
	co_await engine::Seconds(SECONDS_TO_CLOSE);
}

} // namespace Ui::Loadout

void InventoryButton::Describe(engine::TypeDescription& outType)
{
	outType.Operation("OnButtonClicked", &InventoryButton::OnButtonClicked);
}

void InventoryButton::OnButtonClicked()
{
	Log::Information("Clicked: {}", Holder().Name());
	StartTask(HandleSelection());
}

engine::Task InventoryButton::HandleSelection()
{
	// Leaves a dialog alone that is loading or already there. Unlike a slot, this button does not
	// unload the scene afterwards.
	if (LoadoutItemSelection::IsLoaded() || LoadoutItemSelection::Instance() != nullptr)
	{
		co_return;
	}
	co_await LoadoutItemSelection::LoadScene();
	// The empty callback means that no choice is reported back; DeliverResult skips it.
	LoadoutItemSelection::Instance()->OpenLoadoutSelectionDialog(ItemType::Character,
	                                                             SpriteLoader::SideFilter::NotSpecified, "", false, {});
}
