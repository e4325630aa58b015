#include "unused/menus/tooltips/ExtensionMethods.h"

#include "engine/core/Scene.h"
#include "engine/ui/Image.h"
#include "game/menus/tooltips/ChangeField.h"

#include <algorithm>
#include <cctype>

namespace Tipvane
{

namespace
{

template <class Field>
bool HasName(const std::vector<Field>& inFields, const std::string& inName)
{
	return std::any_of(inFields.begin(), inFields.end(),
	                   [&inName](const Field& inField) { return inField.name == inName; });
}

// Letters, digits, underscores and all non-ASCII characters.
bool IsOfWord(char inCharacter)
{
	return std::isalnum(static_cast<unsigned char>(inCharacter)) != 0 || inCharacter == '_' ||
	       static_cast<unsigned char>(inCharacter) >= 0x80;
}

// Returns every "%name%" in the text.
std::vector<std::string> FindPlaceholders(const std::string& inText, const std::string& inDelimiter)
{
	std::vector<std::string> found;
	std::size_t begin = inText.find(inDelimiter);
	while (begin != std::string::npos)
	{
		std::size_t end = begin + inDelimiter.size();
		while (end < inText.size() && IsOfWord(inText[end]))
		{
			++end;
		}
		const bool isClosed = inText.compare(end, inDelimiter.size(), inDelimiter) == 0;
		if (isClosed)
		{
			end += inDelimiter.size();
			found.push_back(inText.substr(begin, end - begin));
		}
		begin = inText.find(inDelimiter, isClosed ? end : begin + 1);
	}
	return found;
}

} // namespace

void ExtensionMethods::FillParameterizedTextFields(std::vector<ParameterizedTextField>& ioFields,
                                                   const std::vector<std::string>& inTexts,
                                                   const std::string& inDelimiter)
{
	std::vector<ParameterizedTextField> found;
	for (const std::string& text : inTexts)
	{
		for (const std::string& placeholder : FindPlaceholders(text, inDelimiter))
		{
			const std::string name = TrimDelimiter(placeholder, inDelimiter);
			found.push_back({name, placeholder, {}});
			ChangeField<ParameterizedTextField>(
			    ioFields, found.back(),
			    [&placeholder](ParameterizedTextField& outField) { outField.placeholder = placeholder; });
		}
	}
	std::erase_if(ioFields, [&found](const ParameterizedTextField& inField) { return !HasName(found, inField.name); });
}

void ExtensionMethods::FillDynamicImageFields(std::vector<DynamicImageField>& ioFields,
                                              const engine::SceneObject& inStyle, const std::string& inDelimiter)
{
	std::vector<DynamicImageField> found;
	for (const DynamicImage* marked : inStyle.GetComponentsInChildren<DynamicImage>(true))
	{
		const engine::Image* image = marked->PlaceholderImage();
		found.push_back({TrimDelimiter(marked->placeholderName, inDelimiter),
		                 image != nullptr ? image->Sprite() : nullptr, nullptr});
		ChangeField<DynamicImageField>(ioFields, found.back(), [](DynamicImageField&) {});
	}
	std::erase_if(ioFields, [&found](const DynamicImageField& inField) { return !HasName(found, inField.name); });
}

void ExtensionMethods::FillDynamicSectionFields(std::vector<DynamicSectionField>& ioFields,
                                                const engine::SceneObject& inStyle, const std::string& inDelimiter)
{
	std::vector<DynamicSectionField> found;
	for (const DynamicSection* marked : inStyle.GetComponentsInChildren<DynamicSection>(true))
	{
		found.push_back({TrimDelimiter(marked->placeholderName, inDelimiter), marked->Holder().IsActiveSelf()});
		ChangeField<DynamicSectionField>(ioFields, found.back(), [](DynamicSectionField&) {});
	}
	std::erase_if(ioFields, [&found](const DynamicSectionField& inField) { return !HasName(found, inField.name); });
}

} // namespace Tipvane
