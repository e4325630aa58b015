#include "engine/ui/UiManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/NamedButton.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiRect.h"

#include <algorithm>

namespace engine
{

Event<const std::string&> UiManager::OnGameEvent;
Event<const std::string&> UiManager::OnButtonPressed;
Event<> UiManager::OnBackPressed;

namespace
{

// Above everything in the scenes, including loading screens.
constexpr int CONTAINER_ORDER = 1000;

struct UiState
{
	std::vector<Ref<UiElement>> Elements;
	int DisabledClicks = 0;
	bool IsBackEnabled = true;
	bool IsBackUsedUp = false; // in this frame, by a dropdown or notice
	Ref<SceneObject> Container;
	std::shared_ptr<AudioMixerGroup> SoundGroup;
	std::vector<std::string> Sounds; // begun in this frame
	// Inactive parent of notices that are not shown yet, so that they are not created and enabled too early.
	Ref<SceneObject> HiddenParent;
	std::vector<Ref<UiNotice>> Notices; // visible ones, the latest last
	std::vector<Ref<UiNotice>> Queue;   // the first one is visible
};

UiState& TheUiState()
{
	static UiState state;
	return state;
}

void Present(UiNotice& outNotice)
{
	TheUiState().Notices.emplace_back(outNotice);
	outNotice.Holder().SetParent(&UiManager::Container(), KeepPose::Local);
	if (auto* element = outNotice.GetComponent<UiElement>())
	{
		element->Show();
	}
	// A notice with a single button can be closed by Enter or the gamepad.
	if (const auto buttons = outNotice.Holder().GetComponentsInChildren<Button>(); buttons.size() == 1)
	{
		buttons.front()->Select();
	}
	else if (!buttons.empty() && !outNotice.IsAside())
	{
		EventSystem::Select(nullptr); // deselects what the notice covers
	}
}

bool IsGone(const Ref<UiNotice>& inNotice)
{
	return !inNotice || inNotice->IsHiding();
}

void StepQueue()
{
	std::vector<Ref<UiNotice>>& queue = TheUiState().Queue;
	if (!queue.empty() && IsGone(queue.front()))
	{
		std::erase_if(queue, IsGone);
		if (!queue.empty())
		{
			Present(*queue.front());
		}
	}
}

void StepBack()
{
	UiState& state = TheUiState();
	state.IsBackUsedUp = false;
	if (!state.IsBackEnabled || !UiManager::IsBackPressed() || UiManager::AreClicksDisabled())
	{
		return;
	}
	if (Dropdown::CloseAny())
	{
		state.IsBackUsedUp = true;
		return;
	}
	std::erase_if(state.Notices, IsGone);
	const auto uppermost = std::find_if(state.Notices.rbegin(), state.Notices.rend(),
	                                    [](const Ref<UiNotice>& inNotice) { return !inNotice->IsAside(); });
	if (uppermost != state.Notices.rend())
	{
		state.IsBackUsedUp = true;
		if ((*uppermost)->ClosesOnBack())
		{
			UiManager::PlaySound("menu_exit");
			(*uppermost)->Hide();
		}
		return;
	}
	UiManager::OnBackPressed();
}

} // namespace

void UiManager::Register(UiElement& inElement)
{
	std::vector<Ref<UiElement>>& elements = TheUiState().Elements;
	if (std::find(elements.begin(), elements.end(), &inElement) == elements.end())
	{
		elements.emplace_back(inElement);
	}
}

void UiManager::Unregister(UiElement& inElement)
{
	std::erase_if(TheUiState().Elements,
	              [&inElement](const Ref<UiElement>& inOther) { return !inOther || inOther == &inElement; });
}

std::vector<UiElement*> UiManager::Find(std::string_view inName)
{
	std::vector<UiElement*> found;
	for (const Ref<UiElement>& element : TheUiState().Elements)
	{
		if (element && element->ElementName() == inName)
		{
			found.push_back(element.Get());
		}
	}
	return found;
}

void UiManager::Show(std::string_view inName, bool inIsAtOnce)
{
	for (UiElement* element : Find(inName))
	{
		element->Show(inIsAtOnce);
	}
}

void UiManager::Hide(std::string_view inName, bool inIsAtOnce, bool inDisables)
{
	for (UiElement* element : Find(inName))
	{
		element->Hide(inIsAtOnce, inDisables);
	}
}

bool UiManager::IsVisible(std::string_view inName)
{
	const std::vector<UiElement*> elements = Find(inName);
	return std::any_of(elements.begin(), elements.end(), [](const UiElement* e) { return e->IsVisible(); });
}

std::vector<std::string> UiManager::VisibleNames()
{
	std::vector<std::string> names;
	for (const Ref<UiElement>& element : TheUiState().Elements)
	{
		if (element && element->IsVisible() &&
		    std::find(names.begin(), names.end(), element->ElementName()) == names.end())
		{
			names.push_back(element->ElementName());
		}
	}
	return names;
}

void UiManager::SendGameEvent(const std::string& inName)
{
	OnGameEvent(inName);
}

void UiManager::DisableClicks()
{
	++TheUiState().DisabledClicks;
}

void UiManager::EnableClicks()
{
	TheUiState().DisabledClicks = std::max(TheUiState().DisabledClicks - 1, 0);
}

void UiManager::ForceEnableClicks()
{
	TheUiState().DisabledClicks = 0;
}

bool UiManager::AreClicksDisabled()
{
	return TheUiState().DisabledClicks > 0;
}

void UiManager::SetBackEnabled(bool inIsEnabled)
{
	TheUiState().IsBackEnabled = inIsEnabled;
}

SceneObject& UiManager::Container()
{
	UiState& state = TheUiState();
	if (!state.Container)
	{
		SceneObject& object = SceneObject::Create("UiManager");
		object.SurviveSceneLoads();
		object.SetLayer(5);
		object.AddComponent<CanvasScaler>();
		object.AddComponent<Canvas>().SetSortingOrder(CONTAINER_ORDER);
		auto& sounds = object.AddComponent<AudioSource>();
		sounds.SetPlaysOnWake(false);
		sounds.SetOutputGroup(state.SoundGroup);
		state.Container = object;
	}
	return *state.Container;
}

bool UiManager::IsBackPressed()
{
	return !TheUiState().IsBackUsedUp && !Input::IsTextInputEnabled() &&
	       (Input::WentDown(KeyCode::Escape) || Input::WentDown(GamepadKey(0, 1)));
}

UiNotice* UiManager::ShowNotice(const NoticeRequest& inRequest)
{
	const Template notice = Template::Load("UI/Notices/" + inRequest.Template);
	if (!notice)
	{
		return nullptr;
	}
	UiState& state = TheUiState();
	if (!state.HiddenParent)
	{
		SceneObject& room = SceneObject::Create("Waiting", &Container());
		room.SetActive(false);
		UiRect& area = UiRect::Get(room);
		area.SetAnchors({0.0f, 0.0f}, {1.0f, 1.0f});
		area.SetSizeDelta({});
		state.HiddenParent = room;
	}
	SceneObject* object = notice.Instantiate(state.HiddenParent.Get());
	auto* shown = object->GetComponent<UiNotice>();
	shown = shown != nullptr ? shown : &object->AddComponent<UiNotice>();
	shown->Fill(inRequest);
	if (inRequest.IsQueued)
	{
		state.Queue.emplace_back(*shown);
	}
	if (!inRequest.IsQueued || state.Queue.size() == 1)
	{
		Present(*shown);
	}
	return shown;
}

void UiManager::PlaySound(const std::string& inName)
{
	const std::shared_ptr<AudioClip> clip = Resources::Load<AudioClip>("Sounds/UI/" + inName);
	if (clip != nullptr && BeginSound(inName))
	{
		Container().GetComponent<AudioSource>()->PlayOneShot(clip);
	}
}

bool UiManager::BeginSound(const std::string& inName)
{
	std::vector<std::string>& sounds = TheUiState().Sounds;
	const bool isNew = std::find(sounds.begin(), sounds.end(), inName) == sounds.end();
	if (isNew)
	{
		sounds.push_back(inName);
	}
	return isNew;
}

void UiManager::SetSoundGroup(std::shared_ptr<AudioMixerGroup> inGroup)
{
	UiState& state = TheUiState();
	state.SoundGroup = std::move(inGroup);
	if (state.Container)
	{
		state.Container->GetComponent<AudioSource>()->SetOutputGroup(state.SoundGroup);
	}
}

void UiManager::Step()
{
	TheUiState().Sounds.clear();
	StepBack();
	StepQueue();
}

} // namespace engine
