#pragma once

#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

// Draws from lists and shuffles them. `source` is a RandomSource.
class IListExtensions {
public:
    // An item by chance; throws std::out_of_range when there is none.
    template <class List, class Source>
    static auto& Random(List& list, Source& source) {
        if (list.empty()) throw std::out_of_range("List needs at least one entry to call Random()");
        return list[list.size() == 1 ? 0 : std::size_t(source.Draw(int(list.size())))];
    }

    // Shuffles the items from start up to, but not including, end.
    template <class List, class Source>
    static void Shuffle(List& list, Source& source, int start, int end) {
        for (int index = end - 1; index > start; --index) {
            int other = 0;
            do other = start + source.Draw(end - start);
            while (end > 2 && other == index);
            std::swap(list[std::size_t(index)], list[std::size_t(other)]);
        }
    }
    template <class List, class Source>
    static void Shuffle(List& list, Source& source) {
        Shuffle(list, source, 0, int(list.size()));
    }

    // The place of an item, each as likely as its weight says, in whole numbers or fractions. A sum above 0
    // saves adding the weights up; with one that is too large, std::invalid_argument may come instead.
    template <class Item, class Sum, class Weight, class Source>
    static std::size_t WeightedSelectionIndex(const std::vector<Item>& elements, Sum weightSum, Weight weight,
                                              Source& source) {
        if (elements.empty()) throw std::logic_error("Cannot perform selection on an empty collection");
        if (weightSum <= 0)
            for (const Item& element : elements) weightSum += weight(element);
        Sum drawn = DrawBelow(weightSum, source);
        for (std::size_t i = 0; i < elements.size(); ++i) {
            if (drawn < weight(elements[i])) return i;
            drawn -= weight(elements[i]);
        }
        throw std::invalid_argument(
            "Weighted selection exceeded indexable range. Is your weightSum correct?");
    }
    template <class Item, class Sum, class Weight, class Source>
    static const Item& WeightedSelection(const std::vector<Item>& elements, Sum weightSum, Weight weight,
                                         Source& source) {
        return elements[WeightedSelectionIndex(elements, weightSum, weight, source)];
    }

private:
    template <class Source>
    static int DrawBelow(int end, Source& source) {
        return end > 0 ? source.Draw(end) : 0;
    }
    template <class Source>
    static float DrawBelow(float end, Source& source) {
        constexpr int steps = 1 << 24;  // As fine as a float can tell.
        return end * float(source.Draw(steps)) / steps;
    }
};

// Looks for what a map holds instead of for its keys.
class DictionaryExtensions {
public:
    // The last key with this value, or none.
    template <class Map>
    static std::optional<typename Map::key_type> FindKeyByValue(const Map& map,
                                                                const typename Map::mapped_type& value) {
        for (auto entry = map.rbegin(); entry != map.rend(); ++entry)
            if (entry->second == value) return entry->first;
        return {};
    }
    // Takes that one out; false when there is none.
    template <class Map>
    static bool RemoveByValue(Map& map, const typename Map::mapped_type& value) {
        const auto key = FindKeyByValue(map, value);
        return key && map.erase(*key) > 0;
    }
};

class Algorithm {
public:
    // Every order of the items is as likely as any other.
    template <class List, class Source>
    static void ShuffleInPlace(List& list, Source& source) {
        for (int i = 0; i + 1 < int(list.size()); ++i)
            std::swap(list[std::size_t(i)], list[std::size_t(i + source.Draw(int(list.size()) - i))]);
    }
};
