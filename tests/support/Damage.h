#pragma once

/** The data with a few other bytes, and maybe cut off, with a gap, or with a piece of it twice. */
inline juce::MemoryBlock damage (juce::MemoryBlock data, juce::Random& random)
{
    const auto size = (int) data.getSize();

    if (size == 0)
        return data;

    for (int i = random.nextInt (6); --i >= 0;)
        data[random.nextInt (size)] = (char) random.nextInt (256);

    switch (random.nextInt (4))
    {
        case 0:    data.setSize ((size_t) random.nextInt (size)); break;
        case 1:    data.removeSection ((size_t) random.nextInt (size), (size_t) random.nextInt (40)); break;

        case 2: // a piece of it again
        {
            const auto start = random.nextInt (size);
            const juce::MemoryBlock piece (static_cast<const char*> (data.getData()) + start, (size_t) random.nextInt (size - start));
            data.insert (piece.getData(), piece.getSize(), (size_t) random.nextInt (size));
            break;
        }

        default:   break;
    }

    return data;
}
