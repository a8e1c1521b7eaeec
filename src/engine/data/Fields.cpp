/*
 * Makes each record's field list once, under a lock; the map never moves its entries, so returned
 * references stay good.
 */
#include "engine/data/Fields.h"

#include <mutex>
#include <unordered_map>

const std::vector<Field>& ValueType::FieldsOf() const {
    static std::mutex mutex;
    static std::unordered_map<std::vector<Field> (*)(), std::vector<Field>> lists;
    std::lock_guard lock(mutex);
    const auto known = lists.find(fields);
    return known != lists.end() ? known->second : lists.emplace(fields, fields()).first->second;
}
