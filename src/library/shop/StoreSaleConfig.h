#pragma once
// StoreSaleConfig describes a time in which a product is sold on better terms. Times are Unix milliseconds.

enum class StoreSaleGemType { Normal, HandselMultiples, SecondDiscount, BuyGetFree, BuyGetSpin };

struct StoreSaleConfig {
  int ShopItemId = 0;
  int StoreSaleData1 = 0, StoreSaleData2 = 0, StoreSaleData3 = 0;
  std::string Config, OpenType, OpenTypeParam, StoreSaleInsId;
  std::uint64_t StartTime = 0, EndTime = 0;
  bool ManualEnd = false;
  StoreSaleGemType StoreSaleType = StoreSaleGemType::Normal;

  // Normal outside its time.
  StoreSaleGemType GetStoreSaleType(bool ignoreEndTime = false) const {
    const auto now = static_cast<std::uint64_t>(Clock::UtcMs());
    const bool isRunning = !ManualEnd && now > StartTime && (ignoreEndTime || now < EndTime);
    return isRunning ? StoreSaleType : StoreSaleGemType::Normal;
  }
};
