#include "plugin/identity/PluginIdentity.h"

#include <cstdio>
#include <optional>

namespace
{
    constexpr std::size_t longestName = 63; // bytes; hosts' records hold one more for the end mark

    void appendUtf8 (std::string& text, std::uint32_t character)
    {
        const auto append = [&] (std::uint32_t byte) { text += (char) (unsigned char) byte; };
        const auto appendRest = [&] (int shift) { append (0x80 | ((character >> shift) & 0x3f)); };

        if (character < 0x80)
        {
            append (character);
        }
        else if (character < 0x800)
        {
            append (0xc0 | (character >> 6));
            appendRest (0);
        }
        else if (character < 0x10000)
        {
            append (0xe0 | (character >> 12));
            appendRest (6);
            appendRest (0);
        }
        else
        {
            append (0xf0 | (character >> 18));
            appendRest (12);
            appendRest (6);
            appendRest (0);
        }
    }

    /** Reads the strings of a JSON text one after the other. */
    struct StringScanner
    {
        /** The next string, its escapes decoded; none at the end of the text. */
        std::optional<std::string> next()
        {
            const auto start = text.find ('"', position);

            if (start == text.npos)
                return {};

            std::string result;

            for (position = start + 1; position < text.size();)
            {
                const auto c = text[position++];

                if (c == '"')
                    return result;

                if (c == '\\')
                    appendEscaped (result);
                else
                    result += c;
            }

            return {};
        }

        char peekBehindBlanks() const
        {
            const auto next = text.find_first_not_of (" \t\r\n", position);
            return next == text.npos ? '\0' : text[next];
        }

        void appendEscaped (std::string& result)
        {
            if (position == text.size())
                return;

            switch (const auto c = text[position++])
            {
                case 'b':  result += '\b'; break;
                case 'f':  result += '\f'; break;
                case 'n':  result += '\n'; break;
                case 'r':  result += '\r'; break;
                case 't':  result += '\t'; break;
                case 'u':  appendUtf8 (result, readCharacterCode()); break;
                default:   result += c;
            }
        }

        std::uint32_t readCharacterCode()
        {
            const auto first = readHex();

            if (first < 0xd800 || first > 0xdfff)
                return first;

            // half of a character; the other half has an escape of its own
            if (first < 0xdc00 && text.substr (position, 2) == "\\u")
            {
                position += 2;

                if (const auto second = readHex(); second >= 0xdc00 && second <= 0xdfff)
                    return 0x10000 + ((first - 0xd800) << 10) + (second - 0xdc00);
            }

            return '?';
        }

        std::uint32_t readHex()
        {
            std::uint32_t value = 0;

            for (int i = 0; i < 4 && position < text.size(); ++i, ++position)
            {
                const auto digit = std::string_view ("0123456789abcdef").find ((char) (text[position] | 0x20));

                if (digit == std::string_view::npos)
                    break;

                value = value * 16 + (std::uint32_t) digit;
            }

            return value;
        }

        std::string_view text;
        std::size_t position = 0;
    };

    std::string trimmed (const std::string& text)
    {
        const auto isBlank = [] (char c) { return (unsigned char) c <= ' '; };
        std::size_t start = 0, end = text.size();

        while (start < end && isBlank (text[start]))
            ++start;

        while (end > start && isBlank (text[end - 1]))
            --end;

        return text.substr (start, end - start);
    }

    std::string shortened (std::string text)
    {
        text = trimmed (text);

        if (text.size() > longestName)
        {
            auto end = longestName;

            while (end > 0 && ((unsigned char) text[end] & 0xc0) == 0x80) // not in the middle of a letter
                --end;

            text = trimmed (text.substr (0, end));
        }

        return text;
    }

    std::string toHex (std::uint32_t word)
    {
        char digits[9];
        std::snprintf (digits, sizeof (digits), "%08X", (unsigned) word);
        return digits;
    }
}

std::string readMetadataValue (std::string_view metadata, std::string_view key)
{
    StringScanner scanner { metadata };

    while (const auto found = scanner.next())
    {
        if (scanner.peekBehindBlanks() != ':')
            continue;

        scanner.position = metadata.find (':', scanner.position) + 1;

        if (*found == key)
            return scanner.peekBehindBlanks() == '"' ? scanner.next().value_or ("") : "";
    }

    return {};
}

PluginIdentity readPluginIdentity (std::string_view metadata)
{
    const auto name = readMetadataValue (metadata, "pluginName");
    const auto company = readMetadataValue (metadata, "companyName");

    PluginIdentity identity { shortened (name), shortened (company), { 0x46656c64, 0x566e7466 } }; // "Feld", "Vntf"

    if (identity.vendor.empty())
        identity.vendor = "Feldmark";

    if (identity.name.empty())
    {
        identity.name = "VantrelFX";
        return identity;
    }

    // FNV-1a; each text with the zero at its end, so that no letter can change sides
    std::uint64_t hash = 0xcbf29ce484222325;

    for (const auto* text : { &company, &name })
        for (std::size_t i = 0; i <= text->size(); ++i)
            hash = (hash ^ (unsigned char) text->c_str()[i]) * 0x100000001b3;

    identity.idWords = { (std::uint32_t) (hash >> 32), (std::uint32_t) hash };
    return identity;
}

std::string PluginIdentity::getProcessorId() const     { return "ABCDEF019182FAEB" + toHex (idWords[0]) + toHex (idWords[1]); }
std::string PluginIdentity::getControllerId() const    { return "ABCDEF011234ABCD" + toHex (idWords[0]) + toHex (idWords[1]); }
