#include "engine/ui/UiNotice.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/NamedButton.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"

#include <algorithm>

namespace engine
{

namespace
{
const Registration<UiNotice> UI_NOTICE_REGISTRATION("UiNotice");
} // namespace

void UiNotice::Fill(const NoticeRequest& inRequest)
{
	m_SecondsLeft = inRequest.Seconds;
	m_OnHidden = inRequest.OnHidden;
	if (m_Title && !inRequest.Title.empty())
	{
		m_Title->SetText(inRequest.Title);
	}
	if (m_Message && !inRequest.Message.empty())
	{
		m_Message->SetText(inRequest.Message);
	}
	if (m_Icon && inRequest.Icon != nullptr)
	{
		m_Icon->SetSprite(inRequest.Icon);
	}
	for (Button* button : Holder().GetComponentsInChildren<Button>(true))
	{
		const auto asked = std::find_if(inRequest.Buttons.begin(), inRequest.Buttons.end(),
		                                [button](const NoticeButton& b) { return b.Name == button->Holder().Name(); });
		BindButton(*button, asked != inRequest.Buttons.end() ? &*asked : nullptr);
	}
}

void UiNotice::BindButton(Button& outButton, const NoticeButton* inRequest)
{
	if (inRequest != nullptr && !inRequest->Label.empty())
	{
		if (auto* label = outButton.Holder().GetComponentInChildren<Label>(true))
		{
			label->SetText(inRequest->Label);
		}
	}
	if (inRequest != nullptr && inRequest->Action)
	{
		outButton.OnClicked.Add(inRequest->Action);
	}
	if (dynamic_cast<NamedButton*>(&outButton) != nullptr)
	{
		outButton.OnClicked.Add(this, &UiNotice::Hide);
	}
}

void UiNotice::HandleUpdate()
{
	if (m_SecondsLeft >= 0.0f && !m_IsHiding)
	{
		m_SecondsLeft -= Time::UnscaledDelta();
		if (m_SecondsLeft < 0.0f)
		{
			Hide();
		}
	}
}

void UiNotice::HandleDestroyed()
{
	NotifyHidden();
}

void UiNotice::NotifyHidden()
{
	if (const std::function<void()> hidden = std::exchange(m_OnHidden, nullptr))
	{
		try
		{
			hidden();
		}
		catch (const std::exception& error)
		{
			Log::Exception("UiNotice", error);
		}
	}
}

void UiNotice::Hide()
{
	if (m_IsHiding)
	{
		return;
	}
	m_IsHiding = true;
	auto* element = GetComponent<UiElement>();
	if (element != nullptr && element->IsVisible())
	{
		element->OnHidden.Add([object = Ref<SceneObject>(Holder())] {
			if (object)
			{
				object->Destroy();
			}
		});
		element->Hide();
	}
	else
	{
		Holder().Destroy();
	}
	NotifyHidden();
}

void UiNotice::Describe(TypeDescription& outType)
{
	outType.Field("Title", &UiNotice::m_Title);
	outType.Field("Message", &UiNotice::m_Message);
	outType.Field("Icon", &UiNotice::m_Icon);
	outType.Field("ClosesOnBack", &UiNotice::m_ClosesOnBack);
	outType.Field("IsAside", &UiNotice::m_IsAside);
}

} // namespace engine
