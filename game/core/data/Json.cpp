#include "game/core/data/Json.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <limits>

namespace
{

// Builds the tree from the events of the SAX parser.
class JsonTreeBuilder final : public nlohmann::json_sax<nlohmann::json>
{
public:
	Json Take() { return std::move(m_Root); }

	bool null() override { return Add({}); }
	bool boolean(bool inValue) override { return Add(inValue); }
	bool number_integer(number_integer_t inValue) override { return Add(std::int64_t{inValue}); }
	bool number_unsigned(number_unsigned_t inValue) override
	{
		constexpr auto LARGEST = static_cast<number_unsigned_t>(std::numeric_limits<std::int64_t>::max());
		return Add(inValue <= LARGEST ? Json(static_cast<std::int64_t>(inValue)) : Json(static_cast<double>(inValue)));
	}
	bool number_float(number_float_t inValue, const string_t&) override { return Add(inValue); }
	bool string(string_t& inText) override { return Add(std::move(inText)); }
	bool binary(binary_t&) override { return false; }
	bool start_object(std::size_t) override { return Open(Json(Json::Object())); }
	bool start_array(std::size_t) override { return Open(Json(Json::List())); }
	bool end_object() override { return Close(); }
	bool end_array() override { return Close(); }
	bool key(string_t& inName) override
	{
		auto& members = *m_Open.back()->As<Json::Object>();
		members.push_back({std::move(inName), {}});
		return members.size() <= Json::MAX_MEMBERS;
	}
	bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

private:
	Json& Place(Json inValue)
	{
		if (m_Open.empty())
		{
			return m_Root = std::move(inValue);
		}
		if (auto* list = m_Open.back()->As<Json::List>())
		{
			return list->emplace_back(std::move(inValue));
		}
		return m_Open.back()->As<Json::Object>()->back().Value = std::move(inValue);
	}
	bool Add(Json inValue)
	{
		Place(std::move(inValue));
		return true;
	}
	// The pointers in m_Open stay valid, because nothing is added next to open values until they are closed.
	bool Open(Json inValue)
	{
		m_Open.push_back(&Place(std::move(inValue)));
		return m_Open.size() <= Json::MAX_DEPTH;
	}
	bool Close()
	{
		m_Open.pop_back();
		return true;
	}

	Json m_Root;
	std::vector<Json*> m_Open;
};

nlohmann::ordered_json ToLibrary(const Json& inValue)
{
	if (const auto* truth = inValue.As<bool>())
	{
		return *truth;
	}
	if (const auto* integer = inValue.As<std::int64_t>())
	{
		return *integer;
	}
	if (const auto* number = inValue.As<double>())
	{
		return *number;
	}
	if (const auto* text = inValue.As<std::string>())
	{
		return *text;
	}
	if (const auto* list = inValue.As<Json::List>())
	{
		auto entries = nlohmann::ordered_json::array();
		for (const Json& entry : *list)
		{
			entries.push_back(ToLibrary(entry));
		}
		return entries;
	}
	if (const auto* object = inValue.As<Json::Object>())
	{
		auto members = nlohmann::ordered_json::object();
		for (const JsonMember& member : *object)
		{
			members[member.Name] = ToLibrary(member.Value);
		}
		return members;
	}
	return nullptr;
}

} // namespace

Json::Json(List inEntries) : m_Value(std::move(inEntries))
{
}

Json::Json(Object inMembers) : m_Value(std::move(inMembers))
{
}

std::optional<Json> Json::Parse(std::string_view inText)
{
	JsonTreeBuilder builder;
	return nlohmann::json::sax_parse(inText, &builder) ? std::optional(builder.Take()) : std::nullopt;
}

std::string Json::Write() const
{
	return ToLibrary(*this).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

std::string Json::ToText() const
{
	const auto* text = As<std::string>();
	return text != nullptr ? *text : Write();
}

std::optional<double> Json::Number() const
{
	if (const auto* integer = As<std::int64_t>())
	{
		return static_cast<double>(*integer);
	}
	const auto* number = As<double>();
	return number != nullptr ? std::optional(*number) : std::nullopt;
}

const Json* Json::Find(std::string_view inName) const
{
	const auto* members = As<Object>();
	if (members == nullptr)
	{
		return nullptr;
	}
	const auto found = std::find_if(members->begin(), members->end(),
	                                [inName](const JsonMember& inMember) { return inMember.Name == inName; });
	return found != members->end() ? &found->Value : nullptr;
}

void Json::Set(std::string_view inName, Json inValue)
{
	if (IsNull())
	{
		m_Value = Object();
	}
	if (const Json* present = Find(inName))
	{
		const_cast<Json&>(*present) = std::move(inValue);
		return;
	}
	std::get<Object>(m_Value).push_back({std::string(inName), std::move(inValue)});
}

bool Json::operator==(const Json& inOther) const
{
	return m_Value == inOther.m_Value;
}
