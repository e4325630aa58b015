/*
 * Turns objects into CSV rows and rows back into objects, guided by a descriptor that tells which
 * column belongs to which field of which class. Writing runs from SerializeData through Serialize
 * to GetValue; reading runs from DeserializeData or DeserializeRows through Deserialize to
 * SetValue. The last step visits a typed pointer to the field, so CellWriter and CellValueReader
 * choose the conversion by the field's type. No state is kept between calls.
 */
#include "unused/core/data/CsvSerializer.h"

#include "game/core/text/TextValues.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <stdexcept>
#include <variant>

namespace DataParsing
{

namespace
{

// The texts must stay readable for CellValueReader: it lowercases booleans, so "True" comes back
// as true, and enumerations travel as names, not numbers.
struct CellWriter
{
	std::string operator()(const std::string* inField) const { return *inField; }
	std::string operator()(const bool* inField) const { return *inField ? "True" : "False"; }
	std::string operator()(const int* inField) const { return std::to_string(*inField); }
	std::string operator()(const float* inField) const { return FloatToText(*inField); }
	std::string operator()(const EnumField& inField) const { return inField.Type->ToText(inField.Value()); }
	// std::visit compiles only if the visitor accepts every alternative of the variant, so this
	// template takes the lists.
	template <class T>
	std::string operator()(const std::vector<T>*) const
	{
		engine::Log::Warning("Field type " + engine::FullTypeName(typeid(std::vector<T>)) +
		                     " serialization not supported!");
		return {};
	}
};

// Invalid numbers and enumeration names leave the field unchanged. Spreadsheets may contain "1 000" and "2,5".
struct CellValueReader
{
	const SerializableObject& Object;
	const SerializableField& Field;
	const std::string& Cell;

	void operator()(std::string* outField) const { *outField = Cell; }
	void operator()(bool* outField) const
	{
		// Unlike a number, a boolean is overwritten whatever the cell holds: "YES" gives true,
		// while "1", "no" and an empty cell give false.
		const std::string word = ToLower(Trim(Cell));
		*outField = word == "true" || word == "yes";
	}
	void operator()(int* outField) const { ParseInt(WithoutSpaces(), *outField); }
	void operator()(float* outField) const
	{
		// Spaces go first, then the comma: "1 234,5" becomes "1234,5" and then "1234.5". A comma
		// thus counts as the decimal mark, not as a thousands separator.
		std::string number = WithoutSpaces();
		std::replace(number.begin(), number.end(), ',', '.');
		ParseFloat(number, *outField);
	}
	void operator()(const EnumField& inField) const
	{
		// The cell goes to Parse as it is, without trimming here, and an empty cell takes this
		// path too.
		if (const std::optional<int> value = inField.Type->Parse(Cell))
		{
			inField.SetValue(*value);
		}
		else
		{
			engine::Log::Error("Failed to parse enumeration " + Cell);
		}
	}
	template <class T>
	void operator()(std::vector<T>*) const
	{
		engine::Log::Error("Field type " + Field.Name + " in " + Object.Type->Name() + " is of unsupported type " +
		                   engine::FullTypeName(typeid(std::vector<T>)));
	}

	std::string WithoutSpaces() const
	{
		// Cell refers to the caller's row, so the spaces are removed from a copy. Only the plain
		// space character goes; tabs stay.
		std::string text = Cell;
		std::erase(text, ' ');
		return text;
	}
};

// Both ends are checked before the cast, as a negative index would turn into a huge one. An empty
// table throws even for row 0. The result refers into the table and must not outlive it.
const CsvParser::Row& HeaderOf(const std::vector<CsvParser::Row>& inParsedCsv, int inHeaderRow)
{
	if (inHeaderRow < 0 || inHeaderRow >= static_cast<int>(inParsedCsv.size()))
	{
		throw std::invalid_argument("Header row index bigger then data!: headerRow");
	}
	return inParsedCsv[static_cast<std::size_t>(inHeaderRow)];
}

// Grows the row if needed but never shrinks it: column 3 of an empty row gives four cells, the
// first three empty. The column must not be negative.
std::string& CellAt(CsvParser::Row& outRow, int inColumn)
{
	const std::size_t column = static_cast<std::size_t>(inColumn);
	outRow.resize(std::max(outRow.size(), column + 1));
	return outRow[column];
}

} // namespace

std::string CsvSerializer::SerializeData(const std::vector<SerializableObject>& inData, CsvDataDescriptor* inDescriptor,
                                         DelimiterType inDelimiter)
{
	std::vector<const SerializableType*> types;
	for (const SerializableObject& item : inData)
	{
		// A descriptor refuses a class that is added twice, so each type is collected once, in the
		// order of first appearance.
		if (std::find(types.begin(), types.end(), item.Type) == types.end())
		{
			types.push_back(item.Type);
		}
	}
	CsvDataDescriptor own = inDescriptor == nullptr ? CsvDataDescriptor::CreateDescriptor(types) : CsvDataDescriptor();
	CsvDataDescriptor& descriptor = inDescriptor != nullptr ? *inDescriptor : own;
	// CreateCsvHeader isn't const, so a descriptor passed by the caller has to be modifiable.
	std::vector<CsvParser::Row> rows = {descriptor.CreateCsvHeader()};
	for (const SerializableObject& item : inData)
	{
		rows.push_back(Serialize(item, descriptor));
	}
	return CsvParser::ConvertToCsv(rows, inDelimiter);
}

CsvParser::Row CsvSerializer::Serialize(const SerializableObject& inItem, const CsvDataDescriptor& inDescriptor)
{
	// The row ends at the last column written, so it can be shorter than the header. Deserialize
	// accepts such rows.
	CsvParser::Row row;
	if (inDescriptor.ItemTypeColumn() >= 0)
	{
		CellAt(row, inDescriptor.ItemTypeColumn()) = inItem.Type->Name();
	}
	for (const CsvDataDescriptor::DataDescriptorItem& item : inDescriptor.Descriptor())
	{
		// Cells of other classes stay empty. Columns with only a header have a null Type, so for
		// an item with a type this test also keeps their null Field from being dereferenced.
		if (item.Type == inItem.Type)
		{
			CellAt(row, item.ColumnIndex) = GetValue(inItem, *item.Field);
		}
	}
	return row;
}

std::vector<SerializableObject> CsvSerializer::DeserializeRows(const SerializableType& inType,
                                                               const std::vector<CsvParser::Row>& inParsedCsv,
                                                               const CsvDataDescriptor* inDescriptor, int inHeaderRow)
{
	// The index is checked even when a descriptor is given, since the loop below needs one that
	// isn't negative.
	const CsvParser::Row& header = HeaderOf(inParsedCsv, inHeaderRow);
	const CsvDataDescriptor own = CsvDataDescriptor::CreateDescriptor(inType, header);
	std::vector<SerializableObject> objects;
	for (std::size_t i = static_cast<std::size_t>(inHeaderRow) + 1; i < inParsedCsv.size(); ++i)
	{
		// Only rows without cells are skipped; a row of empty cells still makes an object.
		if (!inParsedCsv[i].empty())
		{
			objects.push_back({&inType, inType.Make()});
			Deserialize(objects.back(), inParsedCsv[i], inDescriptor != nullptr ? *inDescriptor : own);
		}
	}
	return objects;
}

std::vector<SerializableObject>
CsvSerializer::DeserializeData(const std::vector<CsvParser::Row>& inParsedCsv, const CsvDataDescriptor* inDescriptor,
                               int inHeaderRow, const std::vector<const SerializableType*>& inCustomTypes)
{
	if (inDescriptor == nullptr && inCustomTypes.empty())
	{
		throw std::invalid_argument("descriptor for generic import can't be null, you must at least specify types!");
	}
	const CsvParser::Row& header = HeaderOf(inParsedCsv, inHeaderRow);
	// A given descriptor wins, and inCustomTypes is then ignored.
	const CsvDataDescriptor descriptor =
	    inDescriptor != nullptr ? *inDescriptor : CsvDataDescriptor::CreateDescriptor(inCustomTypes, header);
	// In the cast below, -1 would become a huge index, and every row would be skipped silently.
	if (descriptor.ItemTypeColumn() < 0)
	{
		throw std::invalid_argument("descriptor for generic import must have type column set!");
	}
	std::vector<SerializableObject> objects;
	const std::size_t typeColumn = static_cast<std::size_t>(descriptor.ItemTypeColumn());
	for (std::size_t i = static_cast<std::size_t>(inHeaderRow) + 1; i < inParsedCsv.size(); ++i)
	{
		const CsvParser::Row& row = inParsedCsv[i];
		// Rows that are too short or name no class are skipped silently, while an unknown class
		// name is logged below.
		if (typeColumn >= row.size() || row[typeColumn].empty())
		{
			continue;
		}
		if (const SerializableType* type = descriptor.GetItemType(row[typeColumn]))
		{
			objects.push_back({type, type->Make()});
			Deserialize(objects.back(), row, descriptor);
		}
		else
		{
			engine::Log::Warning("Can't instantiate type " + row[typeColumn] + " this type is not in the descriptor!");
		}
	}
	return objects;
}

std::vector<SerializableObject>
CsvSerializer::DeserializeData(std::string_view inCsvString, const CsvDataDescriptor* inDescriptor, int inHeaderRow,
                               DelimiterType inDelimiter, const std::vector<const SerializableType*>& inCustomTypes)
{
	return DeserializeData(CsvParser::ParseString(inCsvString, inDelimiter), inDescriptor, inHeaderRow, inCustomTypes);
}

void CsvSerializer::Deserialize(const SerializableObject& outObject, const CsvParser::Row& inDataRow,
                                const CsvDataDescriptor& inDescriptor)
{
	for (const CsvDataDescriptor::DataDescriptorItem& item : inDescriptor.Descriptor())
	{
		// A short row leaves the fields of its missing cells as Make() or the caller set them.
		if (item.Type == outObject.Type && item.ColumnIndex < static_cast<int>(inDataRow.size()))
		{
			SetValue(outObject, *item.Field, inDataRow[static_cast<std::size_t>(item.ColumnIndex)]);
		}
	}
}

std::string CsvSerializer::GetValue(const SerializableObject& inObject, const SerializableField& inField)
{
	return std::visit(CellWriter(), inField.Of(inObject.Value.get()));
}

void CsvSerializer::SetValue(const SerializableObject& outObject, const SerializableField& inField,
                             const std::string& inValue)
{
	std::visit(CellValueReader{outObject, inField, inValue}, inField.Of(outObject.Value.get()));
}

} // namespace DataParsing
