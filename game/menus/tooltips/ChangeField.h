#pragma once

#include <vector>

namespace Tipvane
{

// Applies inChange to every tooltip field with the name of inNew, or adds inNew if there is none.
template <class Field, class Change>
void ChangeField(std::vector<Field>& ioFields, const Field& inNew, Change inChange)
{
	bool isFound = false;
	for (Field& field : ioFields)
	{
		if (field.name == inNew.name)
		{
			inChange(field);
			isFound = true;
		}
	}
	if (!isFound)
	{
		ioFields.push_back(inNew);
	}
}

} // namespace Tipvane
