module.exports = { registerAsset: () => 1, getAssetByID: () => ({ uri: 'asset', width: 1, height: 1 }) };
