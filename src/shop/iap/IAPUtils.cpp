/*
 * Converts dollar prices into the currency the store uses, and writes prices in the store's style.
 * LearnCurrency has to run before a conversion can leave the dollar: it sets the shared code and
 * symbol once, from the first product that names a currency. GetLocalizedPrice looks that code up
 * through RateOf, and GetLocalizedPriceString adds grouping and the symbol. WriteLike stands
 * apart: it uses neither the rates nor the shared state, only the form of the price it is given.
 */
#include "shop/iap/IAPUtils.h"

#include <fmt/format.h>

#include <map>

#include "plugins/IAPStore.h"
#include "util/DebugUtil.h"

double IAPUtils::RateOf(const std::string& currency) {
    // Fixed figures, built at the first call and the same for the whole run. With EUR at
    // 0.749625187, 4.99 dollars become 3.7406, which is then written as 3.74.
    static const std::map<std::string, double> rates = {{"USD", 1},
                                                        {"EUR", 0.749625187},
                                                        {"GBP", 0.639617691},
                                                        {"CAD", 1.032308846},
                                                        {"AUD", 1.089955022},
                                                        {"JPY", 97.473763118},
                                                        {"NZD", 1.236956522},
                                                        {"CHF", 0.926086957},
                                                        {"ZAR", 10.002848576},
                                                        {"BRL", 2.347001499},
                                                        {"INR", 61.713643178},
                                                        {"MXN", 12.849475262},
                                                        {"CYP", 0.438736132},
                                                        {"CZK", 19.340329835},
                                                        {"DKK", 5.590329835},
                                                        {"EEK", 11.729085457},
                                                        {"HUF", 225.142428786},
                                                        {"LTL", 2.588305847},
                                                        {"LVL", 0.526761619},
                                                        {"MTL", 0.321814093},
                                                        {"PLN", 3.169490255},
                                                        {"SEK", 6.526986507},
                                                        {"SIT", 179.64017991},
                                                        {"SKK", 22.583208396},
                                                        {"NOK", 5.923163418},
                                                        {"BGN", 1.466116942},
                                                        {"HRK", 5.652773613},
                                                        {"RON", 3.332833583},
                                                        {"RUB", 32.898050975},
                                                        {"TRY", 1.937331334},
                                                        {"CNY", 6.114992504},
                                                        {"HKD", 7.754122939},
                                                        {"IDR", 10505.397301349},
                                                        {"KRW", 1113.290854573},
                                                        {"MYR", 3.277211394},
                                                        {"PHP", 43.712893553},
                                                        {"SGD", 1.270914543},
                                                        {"THB", 31.28035982},
                                                        {"DZD", 119.7},
                                                        {"AED", 3.67},
                                                        {"EGP", 16.07},
                                                        {"PKR", 154.6},
                                                        {"PYG", 6456.06},
                                                        {"BOB", 6.93},
                                                        {"COP", 3332.5},
                                                        {"CRC", 568.98},
                                                        {"GEL", 2.86},
                                                        {"KZT", 383.98},
                                                        {"GHS", 5.72},
                                                        {"QAR", 3.64},
                                                        {"KES", 100.6},
                                                        {"LBP", 1514.87},
                                                        {"BDT", 85.06},
                                                        {"PEN", 3.34},
                                                        {"MMK", 1501.18},
                                                        {"MAD", 9.64},
                                                        {"NGN", 362.5},
                                                        {"RSD", 106.03},
                                                        {"SAR", 3.75},
                                                        {"LKR", 181.46},
                                                        {"TWD", 30.13},
                                                        {"TZS", 2299.5},
                                                        {"UAH", 23.36},
                                                        {"IQD", 1190.4994},
                                                        {"ILS", 3.47},
                                                        {"JOD", 0.71},
                                                        {"VND", 23172.5},
                                                        {"CLP", 759.2},
                                                        {"MOP", 8.05}};
    const auto rate = rates.find(currency);
    // No rate in the table is 0, so 0 can stand for an unknown code; GetLocalizedPrice relies on
    // that.
    return rate == rates.end() ? 0 : rate->second;
}

// An unknown code gives the dollar amount back as it is, and the warning is the only sign of it.
double IAPUtils::GetLocalizedPrice(double priceInUSD) {
    if (const double rate = RateOf(DeviceCurrencyCode); rate > 0) return rate * priceInUSD;
    DebugUtil::LogWarning("当前货币不存在于兑换表: currency : {0}, it has no rate of exchange",
                          DeviceCurrencyCode);
    return priceInUSD;
}

// "12,345.60"
static std::string Grouped(double number) {
    // Two decimals whatever the currency, so the last three characters are the point and the
    // cents. The loop counts on that.
    std::string text = fmt::format("{:.2f}", number);
    // The first comma belongs before the last six characters, then one every three to the left.
    // Going leftwards keeps the places still to come valid: 1234567.00 has 10 characters, gets a
    // comma at 4 and then at 1. At 0 it stops, so 123.00 gets no leading comma. The size becomes
    // an int because 4.99 gives 4 - 6 = -2, which an unsigned number can't hold.
    for (int at = int(text.size()) - 6; at > 0; at -= 3) text.insert(std::size_t(at), ",");
    return text;
}

std::string IAPUtils::GetLocalizedPriceString(double priceInUSD) {
    const std::string price = DeviceCurrencySymbol + Grouped(GetLocalizedPrice(priceInUSD));
    DebugUtil::Log("货币转换: 当前国家{0}", DeviceCurrencyCode);
    DebugUtil::Log("货币转换: 转换后价格{0}", price);
    return price;
}

// "4,99 €" and 4.99 give "€": whatever isn't a digit, a separator or a blank.
void IAPUtils::LearnCurrency(const StoreProduct& product) {
    // A product without a code leaves the flag alone, so a later one can still supply the
    // currency. Once the flag is set, further calls change nothing.
    if (Has_Inited || product.isoCurrencyCode.empty()) return;
    Has_Inited = true;
    DeviceCurrencyCode = product.isoCurrencyCode;
    // The default "US$" has to go first, as the loop only appends.
    DeviceCurrencySymbol.clear();
    // This goes byte by byte. The characters left out are all ASCII, so the several bytes of a
    // UTF-8 sign such as € pass whole and in order.
    for (const char letter : product.localizedPriceString)
        if (std::string_view("0123456789., ").find(letter) == std::string_view::npos)
            DeviceCurrencySymbol += letter;
    DebugUtil::Log("IAPManager: IAPUtils.DeviceCurrencySymbol = {0}", DeviceCurrencySymbol);
}

// Replaces everything from the first digit to the last and keeps what stands around it. For "4,99
// €" and 8.32, first is 0, last is 3 and the character at 1 is a comma, so "8.32" becomes "8,32"
// and " €" follows.
std::string IAPUtils::WriteLike(const std::string& price, double amount) {
    constexpr const char* digits = "0123456789";
    const std::size_t first = price.find_first_of(digits), last = price.find_last_of(digits);
    // Without a digit there is no place for the amount, and last would be no position to work with
    // either.
    if (first == std::string::npos) return price;
    // Cents are a separator with two digits after it. In "1,200" the character two before the last
    // is a 2, so that comma is for thousands and there are no cents. The length is tested first,
    // as last - 2 would wrap around for a price of one digit.
    const bool hasCents = last >= first + 3 && (price[last - 2] == '.' || price[last - 2] == ',');
    // A price without cents gets whole units: 8.32 is written as 8.
    std::string number = fmt::format("{:.{}f}", amount, hasCents ? 2 : 0);
    if (hasCents) number[number.size() - 3] = price[last - 2];
    return price.substr(0, first) + number + price.substr(last + 1);
}
