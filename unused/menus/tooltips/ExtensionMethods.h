#pragma once

#include "game/menus/tooltips/TooltipTrigger.h"

namespace Tipvane
{

// For building screens: fill a trigger's lists with the placeholders of its style, and keep existing values.
class ExtensionMethods
{
public:
	static void FillParameterizedTextFields(std::vector<ParameterizedTextField>& ioFields,
	                                        const std::vector<std::string>& inTexts, const std::string& inDelimiter);
	static void FillDynamicImageFields(std::vector<DynamicImageField>& ioFields, const engine::SceneObject& inStyle,
	                                   const std::string& inDelimiter);
	static void FillDynamicSectionFields(std::vector<DynamicSectionField>& ioFields, const engine::SceneObject& inStyle,
	                                     const std::string& inDelimiter);
};

} // namespace Tipvane
