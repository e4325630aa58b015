#include "game/menus/widgets/LocalizedText.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Label.h"
#include "game/core/text/TextBase.h"

namespace
{

const engine::Registration<LocalizedText> LOCALIZED_TEXT_REGISTRATION("LocalizedText");

std::string PathOf(const engine::SceneObject& inObject)
{
	return (inObject.Parent() != nullptr ? PathOf(*inObject.Parent()) + "/" : std::string()) + inObject.Name();
}

} // namespace

void LocalizedText::HandleStarted()
{
	m_Started = true;
	Localize();
}

void LocalizedText::HandleEnabled()
{
	if (m_Started)
	{
		Localize();
	}
}

void LocalizedText::SetKey(std::string inString)
{
	Key = std::move(inString);
	Localize();
}

void LocalizedText::Localize()
{
	if (!IsEnabled())
	{
		return;
	}
	if (Key.empty())
	{
		engine::Log::Warning("A localised text has an empty key: " + PathOf(Holder()));
		return;
	}
	const std::string text = TextLocalization::TextBase::GetRaw(Key).value_or("");
	auto* label = GetComponent<engine::Label>();
	if (!text.empty() && label != nullptr)
	{
		label->SetText(m_Prefix + (ToUpper ? engine::ToUpper(text) : text) + m_Suffix);
	}
}

void LocalizedText::Describe(engine::TypeDescription& outType)
{
	outType.Field("Key", &LocalizedText::Key);
	outType.Field("ToUpper", &LocalizedText::ToUpper);
	outType.Field("m_Prefix", &LocalizedText::m_Prefix);
	outType.Field("m_Suffix", &LocalizedText::m_Suffix);
	outType.Operation("OnLocalize", &LocalizedText::OnLocalize);
}
